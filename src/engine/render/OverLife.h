#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

// The value at `part` (0 .. 1) of something's life, from a list of values that are spread evenly over it.
template <class T, class Mix>
T along(const std::vector<T>& list, float part, T ifEmpty, Mix between) {
    if (list.empty()) return ifEmpty;
    const float place = std::clamp(part, 0.f, 1.f) * static_cast<float>(list.size() - 1);
    const auto from = static_cast<std::size_t>(place);
    return from + 1 < list.size() ? between(list[from], list[from + 1], place - static_cast<float>(from))
                                  : list.back();
}

inline float along(const std::vector<float>& list, float part, float ifEmpty = 1) {
    return along(list, part, ifEmpty, [](float a, float b, float t) { return a + (b - a) * t; });
}
