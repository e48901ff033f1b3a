#pragma once

#include "catalogue/Coordinates.h"

#include <array>

// The pins of one cell of a map: on two sides at most, which lie at the border of the map.
struct PinmapBuildData {
    EDirection dir1 = EDirection::UNDEFINED, dir2 = EDirection::UNDEFINED;
    int dir1Count = 0, dir2Count = 0;
    int code = 0;  // the code of the pins that the cell really gets
    friend bool operator==(const PinmapBuildData&, const PinmapBuildData&) = default;
};

// `code` is the level's code for the cell: the number of its pins plus 1, with 10 added where only
// the upper and lower side may carry them, and 20 where only the right and left one may.
// `neighbors` are the maps beside the cell, by EDirection; -1 where there is none.
PinmapBuildData BuildPinmapAmount(int code, int mapId, const std::array<int, 4>& neighbors);
