#include "elements/Water.h"

#include "Board.h"
#include "catalogue/CoverTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

ExpendingBlocker::ExpendingBlocker(Quorb::Board& board, EPieceType type) : Piece(board, type) {
    board.draw().Hide(m_sprite);
}

void ExpendingBlocker::placeIn(Slot& slot, bool setPosition) {
    Piece::placeIn(slot, setPosition);
    m_board.family<Water>().add(*this);
}

void ExpendingBlocker::removeFromSlot(bool unregister) {
    if (unregister && m_inSlot) m_board.family<Water>().remove(*this, m_leavesAfter);
    Piece::removeFromSlot(unregister);
}

bool ExpendingBlocker::onHit(const Hit& hit) {
    const ViewObject drop = m_sprite;
    m_leavesAfter = m_board.RemovePieceWithEffect(*this, hit.effect(), true);
    // While a cell of water leaves, it is drawn apart from the other water.
    m_board.later(m_leavesAfter, [this, drop] { m_board.draw().Show(drop); });
    if (hit.source != HitSource::booster) m_board.family<Water>().wasHit();
    return true;
}

// ---- The surface --------------------------------------------------------------------------------

void Water::add(Piece& water) {
    m_redrawExpendRequired = true;
    // Water that a belt has moved is in the list already.
    if (std::ranges::find(m_expendingPieces, &water) != m_expendingPieces.end()) return;
    m_expendingPieces.push_back(&water);
    m_board.goals().raiseGoal(EXPENDING_BLOCKER, 1);
}

void Water::remove(Piece& water, float shownAfter) {
    const Vec2 cell = water.m_inSlot->m_coord;
    std::erase(m_expendingPieces, &water);
    m_drying.push_back(cell);
    m_board.later(shownAfter, [this, cell] {
        std::erase(m_drying, cell);
        playWaterSound(false);
        m_redrawExpendRequired = true;
        redraw();  // at once, since the board's next step may come too late
    });
}

void Water::redraw() {
    if (!std::exchange(m_redrawExpendRequired, false)) return;
    m_flowsUntil = m_board.times().GetTime() + elementTimes.waterFlows;
    std::vector<Vec2> cells = m_drying;
    for (const Piece* water : m_expendingPieces)
        if (water->m_inSlot && !water->m_inSlot->IsUnderBlanket()) cells.push_back(water->m_inSlot->m_coord);
    m_board.draw().redrawExpendRequired(cells);
}

void Water::playWaterSound(bool isExpend) {
    constexpr Seconds pause = 0.5;
    const Seconds now = m_board.times().GetTime();
    if (now < m_waterSoundTimeStamp) return;
    m_waterSoundTimeStamp = now + pause;
    m_board.draw().RequestPlaySound(isExpend ? SOUND_EVENTS_EXPENDING_BLOCKER_EXPAND_SOUND
                                             : SOUND_EVENTS_EXPENDING_BLOCKER_CONTRACT_SOUND);
}

// ---- How it spreads -----------------------------------------------------------------------------

bool Water::holdsTaps() const { return m_board.times().GetTime() < m_flowsUntil; }

void Water::onTap() {
    m_blockedExpendingPieces = m_expendingPieces;
    std::erase_if(m_blockedExpendingPieces,
        [this](const Piece* water) { return m_board.swipes().IsPieceCanAddToSwipe(*water); });
}

void Water::onMoveUsed() {
    const int old = static_cast<int>(m_expendingPieces.size()) - m_waterCreatedThisTurn;
    m_expendRequired = old > 0 && !m_expendingRemoved;
    m_waterCreatedThisTurn = 0;
    m_expendingRemoved = false;
}

std::vector<Slot*> Water::free(const Slot& beside) const {
    std::vector<Slot*> cells;
    for (Slot* slot : beside.m_neighborSlots)
        if (slot && Slot::areAdjacent(beside, *slot) && !slot->IsUnderConveyorBelt() && !slot->isCovered() &&
            (!slot->m_filledWith || (slot->m_filledWith->isSpending() &&
                                        m_board.swipes().IsPieceCanAddToSwipe(*slot->m_filledWith))))
            cells.push_back(slot);
    return cells;
}

bool Water::spread() {
    if (!std::exchange(m_expendRequired, false)) return false;
    std::vector<Slot*> cells;
    for (const Piece* water : m_expendingPieces) {
        if (!water->m_inSlot ||
            std::ranges::find(m_blockedExpendingPieces, water) != m_blockedExpendingPieces.end())
            continue;
        const std::vector<Slot*> some = free(*water->m_inSlot);
        cells.insert(cells.end(), some.begin(), some.end());
    }
    if (cells.empty()) return true;
    flood(*cells[static_cast<std::size_t>(m_board.random().next(static_cast<int>(cells.size())))]);
    playWaterSound(true);
    return true;
}

void Water::flood(Slot& slot) {
    constexpr float swallows = 0.05f;
    Piece* const old = slot.m_filledWith;
    Piece& water = m_board.make<ExpendingBlocker>(EXPENDING_BLOCKER);
    water.placeIn(slot, true);
    m_board.registerPiece(water);
    if (!old) return;
    m_board.unregisterPiece(*old);
    m_board.later(swallows, [this, old] { m_board.draw().objHideAndDealloc(old->m_sprite, true); });
}

void addWater(PieceFactory& factory) { factory.add(EXPENDING_BLOCKER, makePiece<ExpendingBlocker>); }
