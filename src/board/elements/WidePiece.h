#pragma once

#include "pieces/Piece.h"

#include <vector>

// Fills a further cell for a piece that is larger than one. Nothing is drawn for it; whatever happens to it happens
// to its owner, whose answer it gives back.
class Satellite final : public Piece {
public:
    Satellite(Quorb::Board& board, Piece& owner);

    bool nearQuorb(EPieceType popped, Slots activators) override {
        return m_mainPiece.nearQuorb(popped, activators);
    }
    bool powupActivate(Piece* trigger, EDirection side) override {
        return m_mainPiece.powupActivate(trigger, side);
    }
    bool hit(Piece* trigger, float key) override { return m_mainPiece.hit(trigger, key); }
    void removeFromSlot(bool unregister) override { m_mainPiece.removeFromSlot(unregister); }
    void leave();  // this cell alone
    [[nodiscard]] bool isPartOfWider() const override { return true; }
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override;
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }
    [[nodiscard]] ViewObject getIllegalMoveAnimationObj() const override;

    Piece& m_mainPiece;
};

// A piece of several cells. It stands in one slot, and satellites fill the others.
class WidePiece : public Piece {
public:
    using Piece::Piece;

    void placeIn(Slot& slot, bool setPosition) override;
    void removeFromSlot(bool unregister) override;  // from all of its cells
    [[nodiscard]] bool isPartOfWider() const override { return true; }
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }

private:
    std::vector<Satellite*> m_satellits;
};

// The cells that a type fills besides its own, as distances from it; none for most.
std::span<const Point> footprint(EPieceType type);
