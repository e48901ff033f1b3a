#pragma once

#include "elements/WidePiece.h"

// A block of 2 x 2 cells with leaves. Each hit takes one, which counts for its own goal; with the last one the
// block goes. Every popped tile that touches one of its cells is a hit.
class MultiSlotStaticBlock : public WidePiece {
public:
    MultiSlotStaticBlock(Quorb::Board& board, EPieceType type);
    void removeFromSlot(bool unregister) override;

protected:
    bool onHit(const Hit& hit) override;
    virtual void activate(Piece* trigger);  // takes a leaf
    void collectLeaf(int leaf, Piece* trigger);
    int m_counter;  // leaves left
};

// One leaf for each colour that the level emits. A pop takes the one of its colour, anything else one at random.
class MultiTankStaticBlock final : public MultiSlotStaticBlock {
public:
    MultiTankStaticBlock(Quorb::Board& board, EPieceType type);
    void changeOnTurn() override { m_activatedOnTurn = false; }

private:
    bool onHit(const Hit& hit) override;
    void takeColor(EPieceType color, Piece* trigger);
    void takeAnyColor(Piece* trigger);

    std::vector<EPieceType> m_workingTypes;
    bool m_activatedOnTurn = false;  // power-ups take one leaf in a turn
    float m_hitEventKey = -1;        // boosters one in each use
};
