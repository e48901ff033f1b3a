#include "time/Date.h"

#include <date/date.h>

#include <algorithm>
#include <sstream>

std::optional<std::chrono::sys_seconds> readDate(std::string text) {
    std::ranges::replace(text, 'T', ' ');
    const char* const form = std::ranges::count(text, ':') < 2 ? "%F %R" : "%F %T";
    std::istringstream in(std::move(text));
    std::chrono::sys_seconds at;
    if (in >> date::parse(form, at)) return at;
    return std::nullopt;
}

std::optional<std::chrono::sys_time<std::chrono::milliseconds>> readMoment(const std::string& text) {
    std::istringstream in(text);
    std::chrono::sys_time<std::chrono::milliseconds> at;
    if (in >> date::parse("%FT%T%Ez", at)) return at;
    return std::nullopt;
}
