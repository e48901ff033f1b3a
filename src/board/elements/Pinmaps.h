#pragma once

#include "catalogue/Coordinates.h"

#include <array>

// The pins of one cell of a map. They are on at most two sides, and only on the border of the map.
struct PinmapBuildData {
    EDirection dir1 = EDirection::UNDEFINED, dir2 = EDirection::UNDEFINED;
    int dir1Count = 0, dir2Count = 0;
    int code = 0;  // the code for the pins that the cell has got
    friend bool operator==(const PinmapBuildData&, const PinmapBuildData&) = default;
};

// `code` is the level's code for the cell: the number of its pins plus 1. Plus 10 means that only the upper
// and lower side may have pins, plus 20 that only the right and left side may. `neighbors` are the maps
// beside the cell, by EDirection; -1: no map.
PinmapBuildData BuildPinmapAmount(int code, int mapId, const std::array<int, 4>& neighbors);
