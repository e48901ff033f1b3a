#include "Board.h"
#include "catalogue/CreatureTypes.h"
#include "elements/BallPiece.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

namespace {

// A snail takes one hit in a turn. At the third hit it curls up and sends tiles of its colour to other cells.
// Then it wakes again.
class Snail final : public Piece {
public:
    using Piece::Piece;
    void spawnBallTilesFromSnail(std::vector<Slot*>& takenSlots);
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override { return false; }
    [[nodiscard]] bool AnimationInProcess() const override { return m_animationInProcess; }

private:
    static constexpr int SPLIT_AMOUNT = 3;
    static constexpr int HITS_COUNT_TO_DESTROY = 3;

    bool onHit(const Hit& hit) override;
    void show(std::string_view clips, float after) const {
        m_board.draw().tell(m_sprite, "AddClipsToQueue", clips, after);
    }

    OncePerTurn m_hits;
    int m_hitCount = 0;       // hits since the snail last woke up
    Seconds m_timeStamp = 0;  // no hit counts before this time
    float m_lastDelay = 0;
    bool m_animationInProcess = false;
};

// Snails that send tiles at the same time never send two to the same cell.
class Snails final : public WaitingFamily<Snail> {
public:
    static constexpr FamilyPlace place = FamilyPlace::snails;
    explicit Snails(Quorb::Board&) {}

private:
    void work(const std::vector<Snail*>& ready) override {
        std::vector<Slot*> takenSlots;
        for (Snail* snail : ready) snail->spawnBallTilesFromSnail(takenSlots);
    }
};

bool Snail::onHit(const Hit& hit) {
    const Seconds now = m_board.times().GetTime();
    if (now < m_timeStamp || (!m_hits.pass(m_board.turns()) && !hit.byRocket())) return false;
    // If a cover stops the hit, the snail still can't be hit again in this turn.
    if (hasBlockingQuorbLayers() && !hit.byRocket()) return false;
    m_lastDelay = delayOf(hit);
    m_hitCount = hit.byRocket() ? 0 : (m_hitCount + 1) % HITS_COUNT_TO_DESTROY;
    if (m_hitCount == 1) {
        m_animationInProcess = true;
        m_board.later(m_lastDelay + elementTimes.snailStirs, [this] { m_animationInProcess = false; });
        show("Transform_B Idle_B", m_lastDelay);
    } else if (m_hitCount == 2) {
        show("Transform_C Idle_C", m_lastDelay);
    } else {
        m_timeStamp = now + elementTimes.snailCurlsUp;
        show("Transform_D", m_lastDelay);
        m_board.family<Snails>().add(*this);
    }
    return false;
}

void Snail::spawnBallTilesFromSnail(std::vector<Slot*>& takenSlots) {
    const int colorIndex = m_type - SNAIL_RED;
    float starts = 0;
    for (Slot* slot : m_board.sender().places(
             SPLIT_AMOUNT, {.ignoreSlots = takenSlots, .colorIndex = colorIndex, .skipEmpty = true})) {
        takenSlots.push_back(slot);
        m_board.sender().send(m_board.make<BallPiece>(rule().leafGoal), *slot,
            {.from = m_lastSlotPosition,
                .after = starts,
                .over = animationTimes.SnailMoveTime,
                .look = static_cast<ExtraItem>(int(ExtraItem::SNAIL_RED_TRAIL_FX) + colorIndex),
                .landing = static_cast<ExtraItem>(int(ExtraItem::SNAIL_RED_BIRTH_FX) + colorIndex)});
        starts += animationTimes.SnailSpawDelay;
    }
    const float lastStarts = std::max(starts - animationTimes.SnailSpawDelay, 0.f);
    show("Transform2Idle Idle", lastStarts + m_lastDelay);
}

}  // namespace

void addSnails(PieceFactory& factory) { factory.add(SNAIL_RED, SNAIL_ORANGE, makePiece<Snail>); }
