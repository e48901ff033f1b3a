#include "events/EventsScheduleData.h"

#include "events/EventRow.h"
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

EventsScheduleData::EventTimeData* EventsScheduleData::runAt(const List& runs, int time) {
    EventTimeData* latest = nullptr;
    for (const auto& run : runs) {
        if (run->start_date.seconds > time) break;
        latest = run.get();
    }
    return latest;
}

const EventRow* EventsScheduleData::turnAt(int time, const RunsOf& runsOf) {
    const EventRow* first = nullptr;
    int began = 0;
    for (const EventRow& row : eventRows()) {
        const List* const runs = row.takesTurns() ? runsOf(row) : nullptr;
        const EventTimeData* const run = runs ? runAt(*runs, time) : nullptr;
        if (!run || run->ends() <= time || (first && run->start_date.seconds >= began)) continue;
        first = &row;
        began = run->start_date.seconds;
    }
    return first;
}
