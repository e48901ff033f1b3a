#include "events/EventsScheduleData.h"

#include <chrono>
#include <cstdio>

void readValue(const RecordReader& reader, const Json& json, WrittenDate& date) {
    std::string text;
    reader.read(json, text);
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    const int found =
        std::sscanf(text.c_str(), "%d-%d-%dT%d:%d:%d", &year, &month, &day, &hour, &minute, &second);
    using namespace std::chrono;
    const year_month_day written(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
        std::chrono::day(static_cast<unsigned>(day)));
    const bool fits = found >= 5 && written.ok() && year >= 1970 && year < 2038 && hour >= 0 && hour < 24 &&
                      minute >= 0 && minute < 60 && second >= 0 && second < 60;
    if (!fits) reader.wrongKind(json, "a date like 2026-12-24T18:00:00");
    date.seconds = static_cast<int>(
        sys_days(written).time_since_epoch().count() * 86400 + hour * 3600 + minute * 60 + second);
}
