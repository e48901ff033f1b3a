#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

namespace QuorbSim {

struct GridPiece {
    int x = -1, y = -1;
    friend bool operator==(const GridPiece&, const GridPiece&) = default;
};

// Chooses the next tap on a board at rest.
class ISolver {
public:
    virtual ~ISolver() = default;
    // Returns the cell to tap. `solution` gets the cells of its group.
    virtual Vec2 solve(Quorb::Board& board, std::vector<GridPiece>& solution) = 0;
};

// Taps the largest group of touching pieces of one type. It ignores goals and covers.
//
// A group is measured ring by ring around its first cell. So a group that leaves a ring and comes back into
// it is only counted in part. A flood fill would be better, but then new results couldn't be compared with
// those of many years.
class SimpleSolver : public ISolver {
public:
    Vec2 solve(Quorb::Board& board, std::vector<GridPiece>& solution) override;
};

}  // namespace QuorbSim
