#include "elements/PowerUpBlockers.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

void SwipingPowerUpblocker::changeOnTurn() {
    if (std::exchange(SkipNextChangeTurn, false)) return;
    if (m_board.swipes().IsPieceCanAddToSwipe(*this)) m_board.swipes().AddToSwipe(*this);
}

Slots SwipingPowerUpblocker::getSlotsToSwipe() const {
    return m_inSlot ? Slots(m_inSlot->m_neighborSlots) : Slots();
}

// ---- Totems -------------------------------------------------------------------------------------

Piece& Totem::createTotemUnLocked() {
    Piece& open = m_board.make<Totem>(TOTEM_LOCK_BLOCKER_UNLOCKED);
    m_board.replacePieceOnBoardWithEffect(*this, nullptr, open);
    m_board.draw().PlayAnimationByName(open.m_sprite, 0, "Transform");
    return open;
}

void Totem::lockAgain() {
    Piece& locked = m_board.make<Totem>(TOTEM_LOCK_BLOCKER_LOCKED);
    m_board.replacePieceOnBoard(*this, locked);
    m_board.draw().PlayAnimationByName(locked.m_sprite, 0, "Transform");
}

bool Totem::powupActivate(Piece* trigger, EDirection side) {
    if (isLocked() && trigger && isSuperColorRocket(trigger->m_type))
        return createTotemUnLocked().powupActivate(trigger, side);
    return Piece::powupActivate(trigger, side);
}

bool Totem::pick(float hitEventKey) {
    if (!isLocked()) return hit(nullptr, hitEventKey);
    return !hasBlockingQuorbLayers() && createTotemUnLocked().hit(nullptr, hitEventKey);
}

void Totem::changeOnTurn() {
    if (hasBlockingQuorbLayers()) return;
    if (isLocked())
        createTotemUnLocked();
    else
        lockAgain();
}

// ---- Move givers --------------------------------------------------------------------------------

int TurnsGivingBlocker::getTurnsAmount() const {
    return m_type == TURNS_GIVING_BLOCK_1 ? 1 : m_type == TURNS_GIVING_BLOCK_3 ? 3 : 5;
}

bool TurnsGivingBlocker::onHit(const Hit& hit) {
    m_board.RemoveMovesGivingPieceWithEffect(*this, hit.effect(), getTurnsAmount());
    return true;
}

bool TurnsGivingBlocker::winExplode() {
    if (m_inSlot) m_inSlot->removeLayersIf([](Piece&) { return true; });
    m_board.RemoveMovesGivingPieceWithEffect(*this, nullptr, getTurnsAmount());
    return true;
}

void addPowerUpBlockers(PieceFactory& factory) {
    factory.add(SWIPING_POWERUP_BLOCKER, makePiece<SwipingPowerUpblocker>);
    factory.add(TOTEM_LOCK_BLOCKER_LOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED, makePiece<Totem>);
    factory.add(TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_5, makePiece<TurnsGivingBlocker>);
}
