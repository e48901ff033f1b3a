#pragma once

#include <algorithm>

// Returns the version, or -1 if it is too far above the one that came with the program to be true. If such a
// number were accepted, no later version would ever count as newer.
constexpr int credibleVersion(int version, int shipped) {
    return version <= std::max(shipped, 0) + 1'000'000 ? version : -1;
}
