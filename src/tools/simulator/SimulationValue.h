#pragma once

#include <algorithm>

// Least, greatest and average of one value over many games.
struct SimulationValue {
    float avrg = 0, min = 100000, max = -10000, sum = 0;
    int amount = 0;

    void Clear() { *this = {}; }
    void AddValue(float value) {
        min = std::min(min, value);
        max = std::max(max, value);
        sum += value;
        avrg = sum / static_cast<float>(++amount);
    }
};
