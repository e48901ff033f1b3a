#pragma once

#include "powerups/PowerUpPieces.h"

// The chibi, called Rainbow Pearl to the player. A tap arms it; the next tap, on a neighbour, sets it off.
class Rechargeable final : public PowerUpPiece {
public:
    using PowerUpPiece::PowerUpPiece;

    bool click() override;  // arms it, which costs no move
    bool powupActivate(Piece*, EDirection) override { return false; }
    bool hit(Piece* trigger, float hitEventKey) override;
    [[nodiscard]] bool canBeActivated() const override;
    void Disable() override;
    void HideHint() override;

private:
    void showHint();
    [[nodiscard]] std::vector<Slot*> possibleNeighbors() const;

    std::vector<ViewObject> m_hintObjects;
};
