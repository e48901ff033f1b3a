#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "elements/LeafBlocks.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

namespace {

// ---- Blocks of 2 x 2 cells ----------------------------------------------------------------------

// The block takes one hit in a turn. The last hit covers the cells around it with bubbles.
class BubbleSpawnerMultiStaticBlock final : public WidePiece {
public:
    BubbleSpawnerMultiStaticBlock(Quorb::Board& board, EPieceType type)
        : WidePiece(board, type), m_counter(rule().leaves + 1) {}
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override { return false; }

private:
    bool onHit(const Hit& hit) override;
    void burst(const Hit& hit);

    int m_counter;  // hits left
    OncePerTurn m_hits;
};

bool BubbleSpawnerMultiStaticBlock::onHit(const Hit& hit) {
    if (!m_hits.pass(m_board.turns()) && !hit.byRocket()) return false;
    m_counter = hit.byRocket() ? 0 : m_counter - 1;
    if (m_counter > 0) {
        m_board.draw().PlayAnimationByName(m_sprite, delayOf(hit), "Transform");
        m_board.draw().tell(m_sprite, "Show", m_counter, delayOf(hit));
        return false;
    }
    burst(hit);
    return true;
}

void BubbleSpawnerMultiStaticBlock::burst(const Hit& hit) {
    constexpr float nextAfter = 0.05f;
    Quorb::IDraw& draw = m_board.draw();
    for (int leaf = 0; leaf < rule().leaves; ++leaf)
        m_board.goals().IncrementGoalCount(m_board.goals().GetGoalIdx(rule().leafGoal));
    const float shows = m_board.RemovePieceWithEffect(*this, hit.effect(), true);
    draw.RequestPlaySound(SOUND_EVENTS_SEA_HORSES_REMOVAL);
    int bubbles = 0;
    for (int x = m_inSlot->x() - 1; x <= m_inSlot->x() + 2; ++x)
        for (int y = m_inSlot->y() - 1; y <= m_inSlot->y() + 2; ++y) {
            Slot* const cell = m_board.grid().at(x, y);
            if (!cell || cell->hasLayerLike(BUBBLE_1)) continue;
            const bool own = cell->m_filledWith && &wholeOf(*cell->m_filledWith) == this;
            if (!own && !cell->IsLegalForSeaHorseBubbles()) continue;
            Piece* const bubble = m_board.addPiece(*cell, BUBBLE_1);
            bubble->Lock();
            draw.DecativateObj(bubble->m_sprite);
            m_board.later(shows + nextAfter * static_cast<float>(bubbles++), [&draw, bubble] {
                draw.ActivateObj(bubble->m_sprite);
                draw.PlayAnimationByName(bubble->m_sprite, 0, "Bubble_Active");
            });
        }
    m_board.times().SetBlockerAnimationTimeStamp(
        m_board.times().GetTime() + shows + nextAfter * static_cast<float>(bubbles));
}

// Every third hit sends out three pieces that give moves. After nine hits the block disappears.
class ExtraMovesSpawner final : public WidePiece {
public:
    using WidePiece::WidePiece;

    [[nodiscard]] int amount() const {
        return static_cast<int>(m_ordersToSpawn.size() * std::size(spawnTypes));
    }
    void spawnExtraMoves(Slots places, std::size_t& next);

private:
    static constexpr int hitsPerOrder = 3, allHits = 9;
    static constexpr EPieceType spawnTypes[] = {
        TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_3, TURNS_GIVING_BLOCK_5};
    bool onHit(const Hit& hit) override;

    int m_activationsCounter = 0;
    std::vector<int> m_ordersToSpawn;
};

class ExtraMoves final : public WaitingFamily<ExtraMovesSpawner> {
public:
    static constexpr FamilyPlace place = FamilyPlace::extraMoves;
    explicit ExtraMoves(Quorb::Board& board) : m_board(board) {}

private:
    void work(const std::vector<ExtraMovesSpawner*>& ready) override {
        int amount = 0;
        for (const ExtraMovesSpawner* spawner : ready) amount += spawner->amount();
        const std::vector<Slot*> places = m_board.sender().places(amount, {.skipExtraTurn = true}, true);
        std::size_t next = 0;
        for (ExtraMovesSpawner* spawner : ready) spawner->spawnExtraMoves(places, next);
    }
    Quorb::Board& m_board;
};

bool ExtraMovesSpawner::onHit(const Hit& hit) {
    if (m_activationsCounter == allHits) return false;  // the block is about to disappear
    const float shows = delayOf(hit);
    m_board.draw().PlayDelayedSound(SOUND_EVENTS_EXTRA_MOVES_SPAWNER_HIT, shows);
    m_board.draw().PlayAnimationByName(m_sprite, shows, "Reaction");
    for (int hits = hit.takes(allHits - m_activationsCounter); hits > 0; --hits)
        if (++m_activationsCounter % hitsPerOrder == 0) {
            m_ordersToSpawn.push_back(m_activationsCounter / hitsPerOrder);
            m_board.family<ExtraMoves>().add(*this);
        }
    m_board.draw().tell(m_sprite, "Show", hitsPerOrder - m_activationsCounter % hitsPerOrder, shows);
    return false;
}

void ExtraMovesSpawner::spawnExtraMoves(Slots places, std::size_t& next) {
    constexpr float first = 0.1f;
    const FallingSettings& settings = m_board.settings();
    const Vec2 middle = m_lastSlotPosition + Vec2{0.5f, 0.5f};
    if (m_activationsCounter == allHits) {
        m_board.RemovePieceWithEffect(*this, nullptr, true);
        removeFromSlot(true);
    }
    float after = first;
    for ([[maybe_unused]] int order : std::exchange(m_ordersToSpawn, {}))
        for (EPieceType type : spawnTypes) {
            if (next >= places.size()) return;
            m_board.sender().drop(*createInstance(m_board, type), *places[next++],
                {.from = middle,
                    .after = after,
                    .speed = settings.ExtraMoveflyingSpeed,
                    .sound = SOUND_EVENTS_EXTRA_MOVES_SPAWNER_SPAWN});
            after += settings.ExtraMoveSpwanDelay;
        }
}

// ---- Blocks that stay ---------------------------------------------------------------------------

// Each hit lays a bubble over a random tile.
class LayerCreator final : public Piece {
public:
    using Piece::Piece;
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override { return false; }

private:
    bool onHit(const Hit& hit) override {
        if (m_board.IsGameFinished()) return false;
        createCoralBubble(hit);
        m_board.draw().PlayAnimationByName(m_sprite, 0, "Spawn");
        return false;
    }
    void createCoralBubble(const Hit& hit) {
        std::vector<Slot*> legal;
        for (Slot* slot : m_board.grid().slots())
            if (slot->isLegalToSpawnCoralBubble()) legal.push_back(slot);
        if (legal.empty()) return;
        Slot& slot = *m_board.getRandomSlots(legal, 1).front();
        Piece* const bubble = m_board.addPiece(slot, BUBBLE_1);
        bubble->Lock();
        m_board.draw().fly(*bubble, {},
            {.from = m_inSlot->m_coord,
                .after = delayOf(hit),
                .over = animationTimes.bubbleEffectMoveTime,
                .look = ExtraItem::CREATED_BUBBLE_MOVE,
                .clip = "Bubble_Active"},
            nullptr);
    }
};

// Each hit gives one piece for a goal. When that goal is reached, all blocks of the removable kind
// disappear together.
class ObjectiveCreator final : public Piece {
public:
    using Piece::Piece;

private:
    bool onHit(const Hit& hit) override {
        if (m_board.IsGameFinished()) return false;
        const float shows = gives(rule().leafGoal, hit);
        m_board.draw().RequestPlaySound(SOUND_EVENTS_REMOVABLE_OBJECTIVE_ACTIVEFX);
        m_board.draw().PlayAnimationByName(m_sprite, shows, "Spawn");
        if (m_type == REMOVABLE_OBJECTIVE_CREATOR && m_board.goals().GoalReached(rule().leafGoal)) {
            m_board.draw().RequestPlaySound(SOUND_EVENTS_REMOVABLE_OBJECTIVE_CREATOR);
            m_board.RemoveType(m_type, shows);
        }
        return false;
    }
};

}  // namespace

void addSpawningBlocks(PieceFactory& factory) {
    factory.add(BUBBLE_SPAWNER, makePiece<BubbleSpawnerMultiStaticBlock>);
    factory.add(EXTRA_MOVES_SPAWNER, makePiece<ExtraMovesSpawner>);
    factory.add(BUBBLE_CREATOR, makePiece<LayerCreator>);
    factory.add(OBJECTIVE_CREATOR, makePiece<ObjectiveCreator>);
    factory.add(REMOVABLE_OBJECTIVE_CREATOR, makePiece<ObjectiveCreator>);
}
