#include "powerups/PowerUpPatterns.h"

#include <cstdlib>

namespace PowUpPatterns {

namespace {

template <class Inside>
void addSquare(Pattern& cells, int half, Inside inside) {
    for (int i = -half; i <= half; ++i)
        for (int j = -half; j <= half; ++j)
            if (inside(std::abs(i), std::abs(j))) cells.push_back({i, j});
}

}  // namespace

void initDiamondMask(Pattern& cells, int size) {
    const int half = size / 2;
    addSquare(cells, half, [half](int i, int j) { return i + j <= half; });
}

void initDiamondCross(Pattern& cells, int size) {
    const int half = size / 2;
    addSquare(cells, half, [half](int i, int j) { return i + j <= half + 1; });
}

void initDiamondCutOffMask(Pattern& cells, int size) {
    const int half = size / 2;
    addSquare(cells, half, [half](int i, int j) { return i + j <= half && i < half && j < half; });
}

void initSquareMask(Pattern& cells, int size) {
    const int first = (1 - size) / 2;
    for (int i = 0; i < size; ++i)
        for (int j = 0; j < size; ++j) cells.push_back({first + i, first + j});
}

void initVerLineMask(Pattern& cells, int height, int size) {
    for (int i = size / -2; i <= size / 2; ++i)
        for (int j = 1 - height; j < height; ++j) cells.push_back({i, j});
}

void initHorLineMask(Pattern& cells, int width, int size) {
    for (int i = size / -2; i <= size / 2; ++i)
        for (int j = 1 - width; j < width; ++j) cells.push_back({j, i});
}

void initCrossLineMask(Pattern& cells, int width, int height, int size) {
    initVerLineMask(cells, height, size);
    initHorLineMask(cells, width, size);
}

}  // namespace PowUpPatterns
