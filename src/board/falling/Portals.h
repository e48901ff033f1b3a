#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

// Where a falling piece jumps through portals. A fall is one vertical motion; at each portal on its
// path the piece is drawn on from another place, and is hidden for the row in which it passes
// through.
class PortalJumps {
public:
    // The path begins with the slot where the fall ends. Moves `end` so that the piece is drawn
    // there at the end.
    void build(Slots path, float& end);
    void goOn(const PortalJumps& rest, float rows);  // so many rows further down than `rest` says

    [[nodiscard]] bool empty() const { return m_jumps.empty(); }
    [[nodiscard]] Vec2 getPortalTransfer(float v) const;
    [[nodiscard]] bool hides(float v) const;

private:
    struct Jump {
        float at;  // rows from the top of the path, holes included
        Vec2 by;
    };
    std::vector<Jump> m_jumps;
};

// Whether the slot lies right below a portal's entrance. Nothing comes down there: neither pieces
// from above the entrance nor new ones.
bool isNextUpIsPortalOut(const Grid& grid, const Slot& slot);
