#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

namespace QuorbSim {

struct GridPiece {
    int x = -1, y = -1;
    friend bool operator==(const GridPiece&, const GridPiece&) = default;
};

// Says where to tap next on a board at rest.
class ISolver {
public:
    virtual ~ISolver() = default;
    // Leaves in `solution` the cells that the tap is for.
    virtual Vec2 solve(Quorb::Board& board, std::vector<GridPiece>& solution) = 0;
};

// Taps the largest group of touching pieces of one type, whatever the level asks for and whatever
// covers them.
//
// A group is measured ring by ring around its first cell, so a group that winds out of a ring and
// back into it counts in part. It is no flood fill on purpose: results of many years compare only
// with the same measure.
class SimpleSolver : public ISolver {
public:
    Vec2 solve(Quorb::Board& board, std::vector<GridPiece>& solution) override;
};

}  // namespace QuorbSim
