#pragma once

#include "fwd.h"

// What has counted a tile that gathered into a new power-up: one of these, or none.
struct Gathered {
    int blanket = -1;
    int rocket = -1;
    int goal = -1;
};

// Counts a tile that gathers into a new power-up, in place of its own removal. Every view calls
// this once for each tile of the group, as soon as the tiles start; `arrives` is when they have
// met.
Gathered countGathered(Piece& tile, float arrives);
