#include "content/ContentServices.h"

#include "base/Random.h"
#include "text/Text.h"

#include <charconv>

std::string URLAntiCacheRandomizer(const std::string& url) {
    static LooseRandom random;
    return fmt::format(
        "{}?p={}{}", url, random.range(1'000'000, 8'000'000), random.range(1'000'000, 8'000'000));
}

int versionFrom(const std::optional<std::string>& text) {
    const std::string_view digits = text ? trim(*text) : std::string_view();
    int version = -1;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), version);
    return error == std::errc() && end == digits.data() + digits.size() ? version : -1;
}
