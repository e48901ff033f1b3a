#pragma once

#include "pieces/Piece.h"

#include <vector>

// Fills a further cell of a piece that is larger than one cell. A satellite isn't drawn. It passes all that
// happens to it on to its owner, and returns the owner's answer.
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
    bool pick(float key) override { return m_mainPiece.pick(key); }
    void removeFromSlot(bool unregister) override { m_mainPiece.removeFromSlot(unregister); }
    void leave();  // removes the satellite, but not its owner
    [[nodiscard]] bool isRightSatellite() const override;
    [[nodiscard]] bool isPartOfWider() const override { return true; }
    [[nodiscard]] bool hasPick() const override;
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override;
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }
    [[nodiscard]] ViewObject getIllegalMoveAnimationObj() const override;

    Piece& m_mainPiece;
};

// A piece of several cells; the row of its type says which. The piece itself is in one of them, and
// satellites fill the others. A falling piece is in its lower left cell.
class WidePiece : public Piece {
public:
    using Piece::Piece;

    [[nodiscard]] std::span<const Point> footprint() const override;
    void placeIn(Slot& slot, bool setPosition) override;
    void removeFromSlot(bool unregister) override;  // from all of its cells
    [[nodiscard]] bool fallsFreely(Slots path) const override;
    [[nodiscard]] bool fitsInto(const Slot& slot) const override;
    [[nodiscard]] Slot* getAdditionalSlotForColumnSearch() const override;
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }

private:
    std::vector<Satellite*> m_satellits;  // in the order of the footprint
};

// The wide piece that this piece is a part of, or the piece itself.
[[nodiscard]] const Piece& wholeOf(const Piece& piece);
