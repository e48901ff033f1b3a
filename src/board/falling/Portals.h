#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

// Where a falling piece jumps through portals. A fall is one vertical motion. From each portal on, the piece
// is drawn at another place. It is hidden for one row while it passes through the portal.
class PortalJumps {
public:
    // Collects the jumps on the path of a fall. The path begins with the slot where the fall ends. `end` is
    // the row of that slot, and is changed so that the piece is drawn in the slot after all jumps.
    void build(Slots path, float& end);
    void goOn(const PortalJumps& rest, float rows);  // adds the jumps of `rest`, each `rows` further down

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

// Whether the slot lies right below a portal's entrance. Nothing falls into such a slot from above, and no
// new pieces appear over it.
bool isNextUpIsPortalOut(const Grid& grid, const Slot& slot);
