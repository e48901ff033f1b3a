#include "Liar.h"

#include <algorithm>
#include <limits>

void Liar::operator()(Json& answer) {
    if (m_random.range(0, 3) != 0) return;
    const Json before = answer;
    Json& place = m_random.range(0, 20) == 0 ? answer : answer["replies"];
    for (int lies = m_random.range(1, 4); lies > 0; --lies) lieAbout(place, before);
}

// Changes something at this place or below it. Texts that are JSON documents themselves are changed
// inside, too.
void Liar::lieAbout(Json& place, const Json& all) {
    if (place.is_structured() && !place.empty() && m_random.range(0, 12) != 0) {
        auto member = place.begin();
        std::advance(member, m_random.range(0, static_cast<int>(place.size())));
        if (m_random.range(0, 20) == 0)
            place.erase(member);
        else
            lieAbout(*member, all);
        return;
    }
    if (place.is_string() && m_random.range(0, 6) != 0)
        if (Json inner = Json::parse(place.get<std::string>(), nullptr, false); inner.is_structured()) {
            lieAbout(inner, all);
            place = inner.dump();
            return;
        }
    place = anything(all);
}

Json Liar::anything(const Json& all) {
    const Json* other = &all;
    while (other->is_structured() && !other->empty() && m_random.range(0, 6) != 0) {
        auto member = other->begin();
        std::advance(member, m_random.range(0, static_cast<int>(other->size())));
        other = &*member;
    }
    const Json things[] = {nullptr, -1, 0, 1, std::numeric_limits<std::int64_t>::max(),
        std::numeric_limits<std::int64_t>::min(), std::numeric_limits<int>::max(), 1e300, 0.5, true, "",
        std::string(5000, 'W'), "<html>Good morning</html>", "{0} %s </color>", "-1", Json::array(),
        Json::object(), *other, *other, *other, *other};
    return things[m_random.range(0, static_cast<int>(std::size(things)))];
}

bool Liar::explains(const std::string& error) {
    constexpr std::string_view known[] = {"Failed to parse response", "Unknown reply from server",
        "Error message from server", "The server's", "the server's calendar", ": no JSON", " belongs",
        " has no players", " not valid"};
    return std::ranges::any_of(
        known, [&](std::string_view words) { return error.find(words) != error.npos; });
}
