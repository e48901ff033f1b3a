#include "elements/WidePiece.h"

#include "Board.h"

using enum EPieceType;

std::span<const Point> footprint(EPieceType type) {
    static constexpr Point square[] = {{1, 0}, {1, 1}, {0, 1}};
    static constexpr Point below[] = {{0, 1}};
    static constexpr Point beside[] = {{1, 0}};
    if (isSuperColorRocket(type)) {
        const bool stands = (type - SUPER_COLOR_ROCKET_0_0) % 4 < 2;
        return stands ? std::span<const Point>(below) : beside;
    }
    if (isWithin(type, DOUBLE_PACKAGE_1, DOUBLE_PACKAGE_3)) return below;
    for (EPieceType wide : {MULTI_TANK_STATIC_BLOCK, BUBBLE_SPAWNER, JEMS_WHEEL_BLOCKER, COLOR_8HIT_BLOCKER,
             EXTRA_MOVES_SPAWNER})
        if (type == wide) return square;
    if (isWithin(type, MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_BLOCKER_ORANGE)) return square;
    return {};
}

Satellite::Satellite(Quorb::Board& board, Piece& owner) : Piece(board, UNKNOWN), m_mainPiece(owner) {
    board.draw().objHideAndDealloc(m_sprite);
}

void Satellite::leave() {
    if (m_inSlot && m_inSlot->m_filledWith == this) m_inSlot->m_filledWith = nullptr;
    m_inSlot = nullptr;
}

bool Satellite::isLegalToSpawnCoralBubble() const { return m_mainPiece.isLegalToSpawnCoralBubble(); }
ViewObject Satellite::getIllegalMoveAnimationObj() const { return m_mainPiece.getIllegalMoveAnimationObj(); }

void WidePiece::placeIn(Slot& slot, bool setPosition) {
    Piece::placeIn(slot, setPosition);
    for (Point distance : footprint(m_type))
        if (Slot* cell = m_board.grid().at(slot.x() + distance.x, slot.y() + distance.y)) {
            cell->removeFilled();  // a level may have put something there
            Satellite& satellite = m_board.make<Satellite>(*this);
            satellite.placeIn(*cell, false);
            m_satellits.push_back(&satellite);
        }
}

void WidePiece::removeFromSlot(bool unregister) {
    for (Satellite* satellite : std::exchange(m_satellits, {})) satellite->leave();
    Piece::removeFromSlot(unregister);
}
