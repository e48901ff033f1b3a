#pragma once

#include "pieces/WidePiece.h"
#include "turns/Turns.h"

// A block of 2 x 2 cells with leaves. Each hit takes one leaf, which counts for its own goal. With the last
// leaf the block disappears. Every popped tile that touches one of its cells is a hit.
class MultiSlotStaticBlock : public WidePiece {
public:
    MultiSlotStaticBlock(Quorb::Board& board, EPieceType type);
    void removeFromSlot(bool unregister) override;

protected:
    bool onHit(const Hit& hit) override;
    void collectLeaf(int leaf, const Hit& hit);
    int m_counter;  // leaves left
};

// A block with one leaf for each colour that the level emits. A pop takes the leaf of its colour, any other
// hit a random one.
class MultiTankStaticBlock final : public MultiSlotStaticBlock {
public:
    MultiTankStaticBlock(Quorb::Board& board, EPieceType type);

private:
    bool onHit(const Hit& hit) override;
    void takeColor(EPieceType color, const Hit& hit);
    void takeAnyColor(const Hit& hit);

    std::vector<EPieceType> m_workingTypes;
    OncePerTurn m_powerUps;    // power-ups take one leaf in a turn
    float m_hitEventKey = -1;  // each use of a booster takes one leaf
};
