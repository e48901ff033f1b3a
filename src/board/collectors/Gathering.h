#pragma once

#include "fwd.h"

// What a tile has counted for when it gathered into a new power-up: one of these, or nothing.
struct Gathered {
    int blanket = -1;
    int rocket = -1;
    int goal = -1;
};

// Counts a tile that gathers into a new power-up. Such a tile isn't counted by its removal. Every view calls
// this once for each tile of the group, as soon as the tiles start; `arrives` is the time when they have met.
Gathered countGathered(Piece& tile, float arrives);
