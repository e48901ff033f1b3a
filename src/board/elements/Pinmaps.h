#pragma once

#include "catalogue/Coordinates.h"

#include <array>

// Where a cell of a map has its pins: on two sides at most, which lie at the border of its map.
struct PinmapBuildData {
    EDirection dir1 = EDirection::UNDEFINED, dir2 = EDirection::UNDEFINED;
    int dir1Count = 0, dir2Count = 0;
    int code = 0;  // what the cell really has of what it asked for
    friend bool operator==(const PinmapBuildData&, const PinmapBuildData&) = default;
};

// A level's code for a cell is one more than its pins, with 10 added where only the upper and lower side may carry them
// and 20 for the right and left one. `neighbors` are the maps beside it, by EDirection; -1 where there is none.
PinmapBuildData BuildPinmapAmount(int code, int mapId, const std::array<int, 4>& neighbors);
