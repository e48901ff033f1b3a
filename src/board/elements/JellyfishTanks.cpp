#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"
#include "pieces/WidePiece.h"

using enum EPieceType;

namespace {

// A tank takes in a jellyfish for each tile of the tanks' colour that pops beside it. When it is full, all
// jellyfish leave for their goal.
class Color8HitBlocker final : public WidePiece {
public:
    Color8HitBlocker(Quorb::Board& board, EPieceType type);

    void placeIn(Slot& slot, bool setPosition) override;
    void removeFromSlot(bool unregister) override;
    [[nodiscard]] bool answersTo(EPieceType popped) const override;
    [[nodiscard]] EPieceType getTutorialType() const override { return m_type; }

private:
    bool onHit(const Hit& hit) override;
    void payOut(float after);

    int m_counter;  // free places for jellyfish
};

// All tanks wait for one colour, which changes after every move.
class JellyfishTanks final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::eightHitBlockers;
    explicit JellyfishTanks(Quorb::Board& board) : m_board(board) {}

    void add(Piece& tank);
    void remove(Piece& tank) { std::erase(m_tanks, &tank); }
    void hold(bool holds) { m_full += holds ? 1 : -1; }
    [[nodiscard]] EPieceType color() const { return m_color; }

    // The board waits until the jellyfish of all full tanks have left.
    [[nodiscard]] bool holdsStep() const override { return m_full > 0; }
    [[nodiscard]] bool holdsRest() const override { return m_full > 0; }
    void onTurnEnd(TurnEndType kind) override { m_colorIsDue |= kind == TurnEndType::TURN; }
    void advance(float, bool busy) override {
        if (!busy && std::exchange(m_colorIsDue, false)) changeColor();
    }

private:
    void changeColor();
    void drawColor();

    Quorb::Board& m_board;
    std::vector<Piece*> m_tanks;
    EPieceType m_color = UNKNOWN;
    bool m_colorIsDue = false;
    int m_full = 0;
};

void JellyfishTanks::add(Piece& tank) {
    m_tanks.push_back(&tank);
    drawColor();
}

void JellyfishTanks::changeColor() {
    const auto isSeen = [](const Piece* tank) { return tank->m_inSlot && !tank->m_inSlot->isCovered(); };
    if (std::ranges::none_of(m_tanks, isSeen)) return;
    const EPieceType now = m_color;
    m_board.emitter().AddIgnoreType(now);
    drawColor();
    m_board.emitter().RemoveIgnoreType(now);
}

void JellyfishTanks::drawColor() {
    constexpr float shows = 0.1f;
    const EPieceType next = m_board.emitter().ChooseEmitRandColor(m_board);
    if (isColor(next)) m_color = next;  // otherwise the level has no other colour
    for (const Piece* tank : m_tanks)
        m_board.draw().tell(tank->m_sprite, "ChangeColor", m_color - BALL_RED, shows);
}

// ---- A tank -------------------------------------------------------------------------------------

Color8HitBlocker::Color8HitBlocker(Quorb::Board& board, EPieceType type)
    : WidePiece(board, type), m_counter(rule().leaves) {}

void Color8HitBlocker::placeIn(Slot& slot, bool setPosition) {
    WidePiece::placeIn(slot, setPosition);
    m_board.family<JellyfishTanks>().add(*this);
}

void Color8HitBlocker::removeFromSlot(bool unregister) {
    m_board.family<JellyfishTanks>().remove(*this);
    WidePiece::removeFromSlot(unregister);
}

bool Color8HitBlocker::answersTo(EPieceType popped) const {
    return popped == m_board.family<JellyfishTanks>().color();
}

bool Color8HitBlocker::onHit(const Hit& hit) {
    const float after = delayOf(hit);
    for (int hits = hit.takes(m_counter); hits > 0; --hits)
        m_board.draw().tell(m_sprite, "ShowJellyFish", rule().leaves - m_counter--, after);
    if (m_counter > 0) return false;
    payOut(after);
    return true;
}

void Color8HitBlocker::payOut(float after) {
    constexpr float leave = 0.6f, gone = 0.8f, tapsWait = 0.85f;
    m_board.family<JellyfishTanks>().hold(true);
    m_board.times().SetBlockerAnimationTimeStamp(m_board.times().GetTime() + after + tapsWait);
    m_board.later(after + leave, [this] {
        m_board.family<JellyfishTanks>().hold(false);
        for (int leaf = 0; leaf < rule().leaves; ++leaf)
            gives(rule().leafGoal, {.source = HitSource::booster}, m_board.draw().takeLeaf(m_sprite, leaf));
    });
    m_board.later(after + gone, [this] { m_board.RemovePieceWithEffect(*this, nullptr, false); });
}

}  // namespace

void addJellyfishTanks(PieceFactory& factory) {
    factory.add(COLOR_8HIT_BLOCKER, makePiece<Color8HitBlocker>);
}
