#pragma once

#include "base/Event.h"
#include "pieces/Piece.h"

// A piece that explodes when it is tapped, hit by a booster or caught in another explosion.
class PowerUpPiece : public Piece {
public:
    using Piece::Piece;

    // Called for every power-up that a tap has set off, on any board. The chibi's tutorial waits for it.
    static inline Event<PowerUpPiece&> OnClick;
    static void SetClickNotifier(std::function<void(PowerUpPiece&)> handler);  // replaces all other handlers

    bool click() override;
    bool powupActivate(Piece* trigger, EDirection side) override;
    bool hit(Piece* trigger, float hitEventKey) override;

    virtual void Disable() {}  // disarms a chibi
    virtual void HideHint() {}
};

// A rocket. It turns between lying and standing after every move.
class TurningPowerUpPiece final : public PowerUpPiece {
public:
    TurningPowerUpPiece(Quorb::Board& board, EPieceType type);
    void flip() override;
    void lockNextFlip() override { m_nextFlipLock = true; }

private:
    void showForm(bool useAnimation);
    bool m_nextFlipLock = false;
};

[[nodiscard]] constexpr bool isTurningPowerUp(EPieceType type) {
    return isWithin(type, EPieceType::LINE_1_ROCKET_HORZ, EPieceType::LINE_3_ROCKET_VERT);
}
