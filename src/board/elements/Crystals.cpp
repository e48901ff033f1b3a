#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

using enum EPieceType;

namespace {

// A crystal encloses a tile until a bottle of the crystal's colour opens it.
class Crystal final : public Piece {
public:
    using Piece::Piece;
    void setIndex(int index) override { m_index = index; }

    int m_index = 0;         // of each colour, the crystal with the lowest index is opened first
    bool m_claimed = false;  // a bottle is on its way
};

class Crystals final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::crystals;
    explicit Crystals(Quorb::Board& board) : m_board(board) {}

    [[nodiscard]] Crystal* nextOf(EPieceType color) const;
    int m_flyingBottles = 0;  // the board waits for them
    [[nodiscard]] bool holdsStep() const override { return m_flyingBottles > 0; }
    [[nodiscard]] bool holdsRest() const override { return m_flyingBottles > 0; }

private:
    Quorb::Board& m_board;
};

// A bottle flies to a crystal of its colour and opens it.
class Bottle final : public Piece {
public:
    using Piece::Piece;

private:
    bool onHit(const Hit& hit) override;
};

Crystal* Crystals::nextOf(EPieceType color) const {
    Crystal* next = nullptr;
    for (const Slot* slot : m_board.grid().slots())
        for (Piece* layer : slot->m_layer) {
            if (!layer || layer->m_type != CRYSTAL_RED + (color - BALL_RED)) continue;
            auto* const crystal = static_cast<Crystal*>(layer);
            if (!crystal->m_claimed && (!next || crystal->m_index < next->m_index)) next = crystal;
        }
    return next;
}

bool Bottle::onHit(const Hit& hit) {
    auto& crystals = m_board.family<Crystals>();
    Crystal* const target = crystals.nextOf(color());
    if (!target) return goes(hit);
    target->m_claimed = true;
    ++crystals.m_flyingBottles;

    const FallingSettings& settings = m_board.settings();
    const Vec2 there = target->m_inSlot->m_coord;
    const float opens = delayOf(hit), leaves = opens + settings.KeyFlyingDelaytime;
    const auto flies =
        static_cast<float>(calculateMoveTime(m_inSlot->m_coord, there, settings.KeyFlyingSpeed));
    Quorb::IDraw& draw = m_board.draw();
    draw.PlayDelayedSound(SOUND_EVENTS_BOTTLE_OUT, opens);
    draw.PlayAnimationByName(m_sprite, opens, "Vial_Fly", settings.KeyFlyingDelaytime + flies);
    draw.PlayDelayedSound(SOUND_EVENTS_BOTTLE_FLYING, leaves);
    draw.MoveObject(m_sprite, there.x, there.y, target->getZOrder(there.y), leaves, flies, true);
    m_board.later(leaves + flies, [this, target, &crystals] {
        m_board.draw().RequestPlaySound(SOUND_EVENTS_BOTTLE_REACH_CRYSTAL);
        m_board.RemovePieceWithEffect(*this, nullptr, true);
        m_board.RemovePieceWithEffect(*target, nullptr, true);
        target->m_inSlot->removeLayerOfRank(target->rule().rank);
        --crystals.m_flyingBottles;
    });
    return true;
}

}  // namespace

void addCrystals(PieceFactory& factory) {
    factory.add(CRYSTAL_RED, CRYSTAL_ORANGE, makePiece<Crystal>);
    factory.add(BOTTLE_RED, BOTTLE_ORANGE, makePiece<Bottle>);
}
