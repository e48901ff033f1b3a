#include "falling/Portals.h"

#include "grid/Grid.h"

#include <algorithm>

namespace {

float getNullSlotsAmount(const Slot& upper, const Slot& lower) {
    return upper.x() == lower.x() ? static_cast<float>(lower.y() - upper.y() - 1) : 0;
}

}  // namespace

void PortalJumps::build(Slots path, float& end) {
    m_jumps.clear();
    if (path.size() < 2) return;
    float row = path.back()->m_coord.y;
    for (std::size_t i = path.size() - 1; i-- > 0; ++row) {
        const Slot& slot = *path[i];
        if (const Slot* entrance = slot.IncomingSlot) {
            const Vec2 above = {slot.m_coord.x, slot.m_coord.y - 1};
            m_jumps.push_back({row, above - entrance->m_coord});
            end += entrance->m_coord.y - above.y;
        } else {
            row += getNullSlotsAmount(*path[i + 1], slot);
        }
    }
}

void PortalJumps::goOn(const PortalJumps& rest, float rows) {
    for (const Jump& jump : rest.m_jumps) m_jumps.push_back({jump.at + rows, jump.by});
}

Vec2 PortalJumps::getPortalTransfer(float v) const {
    Vec2 sum;
    for (const Jump& jump : m_jumps)
        if (jump.at <= v) sum = sum + jump.by;
    return sum;
}

bool PortalJumps::hides(float v) const {
    return std::ranges::any_of(m_jumps, [v](const Jump& jump) { return v >= jump.at && v < jump.at + 1; });
}

bool isNextUpIsPortalOut(const Grid& grid, const Slot& slot) {
    for (int y = slot.y() - 1; y >= 0; --y)
        if (const Slot* above = grid.at(slot.x(), y)) return above->OutGoingSlot != nullptr;
    return false;
}
