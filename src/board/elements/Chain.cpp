#include "elements/Chain.h"

#include "Board.h"
#include "base/Log.h"

#include <algorithm>

std::vector<Slot*> chainCells(const Piece& head, std::span<const Vec2> tail) {
    std::vector<Slot*> cells;
    for (Vec2 cell : tail) {
        Slot* const slot = head.m_board.grid().at(cell);
        const bool isFree = slot && slot != head.m_inSlot && std::ranges::find(cells, slot) == cells.end() &&
                            (!slot->m_filledWith || !slot->m_filledWith->isPartOfWider());
        if (isFree)
            cells.push_back(slot);
        else
            logWarning("The chain at {} can't have a link at {}", head.m_inSlot->m_coord.ToString(),
                cell.ToString());
    }
    return cells;
}

float angleTowards(const Slot& from, const Slot& to) {
    static constexpr float angles[] = {90, 270, 0, 180};  // by EDirection
    return angles[static_cast<std::size_t>(from.getSlotDirection(to))];
}
