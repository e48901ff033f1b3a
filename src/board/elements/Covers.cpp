#include "Board.h"
#include "catalogue/CoverTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

using enum EPieceType;

namespace {

// A net that tiles fall into.
class Cobweb final : public Piece {
public:
    using Piece::Piece;
    bool droppedInside() override {
        m_board.draw().PlayAnimationByName(m_sprite, 0, "Bounce");
        return true;
    }
};

// A bubble lies over its tile without covering it, and loses a stage when the tile pops.
class BubblePiece final : public Piece {
public:
    using Piece::Piece;

    bool aboveQuorb(Piece* trigger) override {
        if (m_locked) return false;
        const Hit hit{.source = HitSource::powerUp, .trigger = trigger};
        if (rule().next == UNKNOWN) return goes(hit);
        // The bubble loses only one stage, even if a power-up took the tile.
        m_board.replacePieceOnBoardWithEffect(*this, trigger, *createInstance(m_board, rule().next));
        return false;
    }
    bool powupActivate(Piece* trigger, EDirection) override {
        return trigger && isSuperColorRocket(trigger->m_type) && aboveQuorb(trigger);
    }
    // A bubble is locked only in the turn in which it was made.
    void onBoardAffected() override { m_locked = false; }
    [[nodiscard]] bool hasPick() const override { return false; }
    [[nodiscard]] bool isSuitableForBoosterLayer() const override { return true; }
};

}  // namespace

void addCovers(PieceFactory& factory) {
    factory.add(COBWEB, makePiece<Cobweb>);
    factory.add(BUBBLE_1, BUBBLE_3, makePiece<BubblePiece>);
}
