#include "events/EventsScheduleData.h"

#include "time/Date.h"

void readValue(const RecordReader& reader, const Json& json, WrittenDate& date) {
    std::string text;
    reader.read(json, text);
    using namespace std::chrono;
    const std::optional<sys_seconds> written = readDate(text);
    if (!written || *written < sys_days(1970y / 1 / 1) || *written >= sys_days(2038y / 1 / 1))
        reader.wrongKind(json, "a date like 2026-12-24T18:00:00");
    date.seconds = static_cast<int>(written->time_since_epoch().count());
}
