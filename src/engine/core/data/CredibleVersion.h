#pragma once

#include <algorithm>

// Returns a version from outside, or -1 if it is too far above the one that came with the program
// to be true: nothing would ever be newer than a number that was a mistake.
constexpr int credibleVersion(int version, int shipped) {
    return version <= std::max(shipped, 0) + 1'000'000 ? version : -1;
}
