#include "Board.h"
#include "elements/Elements.h"
#include "pieces/PieceFactory.h"

using enum EPieceType;

namespace {

// A net that tiles fall into.
class Cobweb final : public Piece {
public:
    using Piece::Piece;
    bool droppedInside() override {
        m_board.draw().bounceCobweb(*this);
        return true;
    }
};

// Lies over its tile without covering it, and goes a stage when the tile does.
class BubblePiece final : public Piece {
public:
    using Piece::Piece;

    bool aboveQuorb(Piece* trigger) override { return !m_locked && !takeStage(trigger); }
    bool powupActivate(Piece* trigger, EDirection) override {
        return trigger && isSuperColorRocket(trigger->m_type) && aboveQuorb(trigger);
    }
    // It was locked in the turn that made it.
    void onBoardAffected() override { m_locked = false; }
    [[nodiscard]] bool hasPick() const override { return false; }
    [[nodiscard]] bool isSuitableForBoosterLayer() const override { return true; }
};

}  // namespace

void addCovers(PieceFactory& factory) {
    for (EPieceType type : {CAGE, CAGE_FLIPPED, DOUBLE_CAGE, TRIPPLE_CAGE, ICE, ICE_2_HIT})
        factory.add(type, makePiece<Piece>);
    factory.add(COBWEB, makePiece<Cobweb>);
    factory.add(BUBBLE_1, BUBBLE_3, makePiece<BubblePiece>);
}
