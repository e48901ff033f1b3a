#include "powerups/PowerUpPieces.h"

#include "Board.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"
#include "powerups/Rechargeable.h"

using enum EPieceType;

void PowerUpPiece::SetClickNotifier(std::function<void(PowerUpPiece&)> handler) {
    OnClick.disconnectAll();
    if (handler) OnClick.connect(std::move(handler));
}

bool PowerUpPiece::click() {
    if (!m_inSlot || m_inSlot->m_locked || m_click_while_falling_lock) return false;
    const bool exploded = powupActivate(this, EDirection::UNDEFINED);
    OnClick(*this);
    return exploded;
}

bool PowerUpPiece::powupActivate(Piece* trigger, EDirection) {
    m_board.powerUps().powerUpEffect(*this, trigger);
    return true;
}

bool PowerUpPiece::hit(Piece*, float) {
    m_board.powerUps().powerUpEffect(*this, nullptr);
    return true;
}

TurningPowerUpPiece::TurningPowerUpPiece(Quorb::Board& board, EPieceType type) : PowerUpPiece(board, type) {
    showForm(false);
}

void TurningPowerUpPiece::flip() {
    if (m_nextFlipLock) {  // a new rocket keeps its form for one move
        m_nextFlipLock = false;
        return;
    }
    if (hasBlockingQuorbLayers()) return;
    constexpr int standing = LINE_1_ROCKET_VERT - LINE_1_ROCKET_HORZ;
    m_type = m_type + (m_type < LINE_1_ROCKET_VERT ? standing : -standing);
    showForm(true);
}

void TurningPowerUpPiece::showForm(bool useAnimation) {
    const bool lies = m_type < LINE_1_ROCKET_VERT;
    m_board.draw().changeObjectState(
        *this, lies ? Quorb::ObjectState::Horizontal : Quorb::ObjectState::Vertical, useAnimation);
}

void addPowerUps(PieceFactory& factory) {
    factory.add(DIAMOND_5, makePiece<PowerUpPiece>);
    factory.add(DIAMOND_9, makePiece<PowerUpPiece>);
    factory.add(LINE_1_ROCKET_HORZ, LINE_3_ROCKET_VERT, makePiece<TurningPowerUpPiece>);
    // A level's rule may name a rocket without a direction. Then the board's generator chooses one.
    factory.add(LINE_1_ROCKET_EITHER, LINE_3_ROCKET_EITHER, [](Quorb::Board& board, EPieceType type) {
        const EPieceType lying = type == LINE_1_ROCKET_EITHER ? LINE_1_ROCKET_HORZ : LINE_3_ROCKET_HORZ;
        const int standing = board.random().next(2) * (LINE_1_ROCKET_VERT - LINE_1_ROCKET_HORZ);
        return makePiece<TurningPowerUpPiece>(board, lying + standing);
    });
    factory.add(RECHARGEABLE, makePiece<Rechargeable>);
}
