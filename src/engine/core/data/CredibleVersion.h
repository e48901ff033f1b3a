#pragma once

#include <algorithm>

// A number from outside, or -1 when content can't have it while the program brings the other one: nothing would ever be newer
// than a number that was a mistake.
constexpr int credibleVersion(int version, int shipped) {
    return version <= std::max(shipped, 0) + 1'000'000 ? version : -1;
}
