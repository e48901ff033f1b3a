#include "events/EventSchedule.h"

#include "base/Log.h"
#include "content/BalanceData.h"

#include <chrono>
#include <cstdio>

namespace {

std::optional<int> secondsOf(const std::string& text) {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    if (std::sscanf(text.c_str(), "%d-%d-%dT%d:%d:%d", &year, &month, &day, &hour, &minute, &second) < 5)
        return std::nullopt;
    using namespace std::chrono;
    const year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
        std::chrono::day(static_cast<unsigned>(day)));
    if (!date.ok()) return std::nullopt;
    return static_cast<int>(
        sys_days(date).time_since_epoch().count() * 86400 + hour * 3600 + minute * 60 + second);
}

}  // namespace

EventSchedule::EventSchedule(std::string_view text) {
    if (text.empty()) return;
    for (const auto& [type, entries] : balanceFrom<Times>(text).value_or(Times()).byType)
        for (const Entry& entry : entries) {
            if (const std::optional<int> begins = secondsOf(entry.start_date))
                m_spans.push_back({type, *begins, *begins + entry.durationSec, entry.name});
            else
                logError("The schedule of events has the date '{}'", entry.start_date);
        }
}

std::optional<EventSchedule::Running> EventSchedule::running(EventType type, int now) const {
    for (const Span& each : m_spans)
        if (each.type == type && each.begins <= now && now < each.ends)
            return Running{type, each.name, each.ends, each.begins};
    return std::nullopt;
}

std::optional<EventSchedule::Running> EventSchedule::next(EventType type, int now) const {
    const Span* next = nullptr;
    for (const Span& each : m_spans)
        if (each.type == type && each.begins > now && (!next || each.begins < next->begins)) next = &each;
    return next ? std::optional(Running{type, next->name, next->ends, next->begins}) : std::nullopt;
}

std::optional<int> EventSchedule::nextChange(int now) const {
    std::optional<int> next;
    for (const Span& each : m_spans)
        for (const int time : {each.begins, each.ends})
            if (time > now) next = std::min(next.value_or(time), time);
    return next;
}
