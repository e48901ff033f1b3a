/*
 * Appends two random numbers to an address as its query, and reads versions, with -1 for missing
 * or unreadable text.
 */
#include "content/ContentServices.h"

#include "base/Random.h"
#include "text/Text.h"

std::string URLAntiCacheRandomizer(const std::string& url) {
    static LooseRandom random;
    return fmt::format(
        "{}?p={}{}", url, random.range(1'000'000, 8'000'000), random.range(1'000'000, 8'000'000));
}

int versionFrom(const std::optional<std::string>& text) {
    return text ? numberFrom<int>(*text).value_or(-1) : -1;
}
