#pragma once

#include "fwd.h"

// Where a tile has counted when it gathered into a new power-up: the index of a blanket, a rocket or a goal.
// The others are -1.
struct Gathered {
    int blanket = -1;
    int rocket = -1;
    int goal = -1;
};

// Counts a tile that gathers into a new power-up. Such a tile isn't counted by its removal. Every view calls
// this once for each tile of the group, as soon as the tiles start; `arrives` is the time when they have met.
Gathered countGathered(Piece& tile, float arrives);
