#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"
#include "pieces/WidePiece.h"

namespace {

// ---- Parcels ------------------------------------------------------------------------------------

// A parcel of two cells. Each hit opens it a stage further. At the end it bursts into two small parcels.
class DoubleStaticBlocker final : public WidePiece {
public:
    using WidePiece::WidePiece;
    void spawnFlowers();

private:
    bool onHit(const Hit& hit) override;
    [[nodiscard]] Vec2 middle() const { return m_lastSlotPosition + Vec2{0, 0.5f}; }
    bool m_addedToSplit = false;
};

class Packages final : public WaitingFamily<DoubleStaticBlocker> {
public:
    static constexpr FamilyPlace place = FamilyPlace::packages;
    explicit Packages(Quorb::Board&) {}

private:
    void work(const std::vector<DoubleStaticBlocker*>& ready) override {
        for (DoubleStaticBlocker* parcel : ready) parcel->spawnFlowers();
    }
};

bool DoubleStaticBlocker::onHit(const Hit& hit) {
    constexpr int stages = 3;
    if (m_addedToSplit) return false;
    const int before = m_type - DOUBLE_PACKAGE_1, stage = before + hit.takes(stages - before);
    const float shows = delayOf(hit);
    if (stage == stages) {
        m_addedToSplit = true;
        m_board.draw().showEffect(ExtraItem::DOUBLE_PACKAGE_SPLIT_MOVE_FX, m_lastSlotPosition, shows);
        m_board.family<Packages>().add(*this);
        return false;
    }
    Piece& opened = m_board.make<DoubleStaticBlocker>(DOUBLE_PACKAGE_1 + stage);
    becomes(opened, hit);
    m_board.draw().PlayAnimationByName(opened.m_sprite, shows, "Bounce");
    m_board.draw().showEffect(ExtraItem::PACKAGE_TRANSFORM, middle(), shows);
    return false;
}

void DoubleStaticBlocker::spawnFlowers() {
    constexpr int parcels = 2;
    const Vec2 from = middle();
    m_board.draw().showEffect(ExtraItem::PACKAGE_SPLIT_PUFF_FX, from);
    m_board.RemovePieceWithEffect(*this, nullptr, true);
    removeFromSlot(true);
    for (Slot* slot : m_board.sender().places(parcels, {}))
        m_board.sender().send(*createInstance(m_board, SINGLE_PACKAGE_1), *slot,
            {.from = from,
                .over = animationTimes.packageMoveTime,
                .look = ExtraItem::PACKAGE_SPLIT_MOVE_FX,
                .landing = ExtraItem::PACKAGE_END_PUFF_FX,
                .bounces = animationTimes.packageBounceTime});
}

// ---- Chests -------------------------------------------------------------------------------------

// A chest opens and closes in turn. Only an open chest can be collected, but a pickaxe and a super colour
// rocket take a closed one, too.
class LockUnLockBlock final : public Piece {
public:
    using Piece::Piece;
    bool pick(float) override { return !hasBlockingQuorbLayers() && take({.source = HitSource::booster}); }
    void changeOnTurn() override {
        if (hasBlockingQuorbLayers()) return;
        m_isChestClosed = !m_isChestClosed;
        m_board.draw().tell(m_sprite, "Show", m_isChestClosed ? 0 : 1);
        m_board.draw().PlayAnimationByName(m_sprite, 0, "Transform");
    }

private:
    bool onHit(const Hit& hit) override { return (hit.byRocket() || !m_isChestClosed) && take(hit); }
    bool take(const Hit& hit) {
        gives(LOCK_UNLOCK_BLOCK_GOAL, hit);
        return goes(hit);
    }

    bool m_isChestClosed = m_type != LOCK_UNLOCK_BLOCK_OPEN;
};

// ---- Eggs ---------------------------------------------------------------------------------------

// An egg cracks at its first hit, which also counts for the goal. When all eggs have cracked, they hatch one
// after another.
class GroupStaticBlocker final : public Piece {
public:
    using Piece::Piece;
    [[nodiscard]] bool ReadyForRemove() const { return m_type == GROUP_STATIC_BLOCKER_2; }
    void hatch() {
        m_board.RemovePieceWithEffect(*this, nullptr, true);
        // The chick flies to its goal. It was counted when the egg cracked.
        m_board.RemovePieceWithEffectAndGoalCollecSimulation(comesOut(GROUP_STATIC_GOAL), GROUP_STATIC_GOAL);
    }

private:
    bool onHit(const Hit& hit) override;
};

class GroupBlockers final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::groupBlockers;
    explicit GroupBlockers(Quorb::Board& board) : m_board(board) {}

    void CheckRemoveGroupBlockers() { m_tryRemoveGroupBlockers = true; }
    void afterTurnEnds() override {
        if (std::exchange(m_tryRemoveGroupBlockers, false)) tryRemoveGroupBlockers();
    }

private:
    void tryRemoveGroupBlockers();

    Quorb::Board& m_board;
    bool m_tryRemoveGroupBlockers = false;
};

bool GroupStaticBlocker::onHit(const Hit& hit) {
    m_board.goals().IncrementGoalCount(m_board.goals().GetGoalIdx(GROUP_STATIC_GOAL));
    becomes(m_board.make<GroupStaticBlocker>(GROUP_STATIC_BLOCKER_2), hit);
    m_board.family<GroupBlockers>().CheckRemoveGroupBlockers();
    return false;
}

void GroupBlockers::tryRemoveGroupBlockers() {
    std::vector<GroupStaticBlocker*> eggs;
    for (const Slot* slot : m_board.grid().slots()) {
        Piece* const piece = slot->m_filledWith;
        if (!piece || !isWithin(piece->m_type, GROUP_STATIC_BLOCKER_1, GROUP_STATIC_BLOCKER_2)) continue;
        eggs.push_back(static_cast<GroupStaticBlocker*>(piece));
        if (!eggs.back()->ReadyForRemove()) return;
    }
    m_board.listShuffle(eggs);
    const float cracks = m_board.settings().GroupStaticBlockerAnimationTime;
    const float leaves = m_board.settings().GroupStaticBlockerRemovingDelay;
    const auto count = static_cast<float>(eggs.size());
    m_board.times().extendAnimations((cracks + leaves) * count);
    for (std::size_t i = 0; i < eggs.size(); ++i) {
        const auto number = static_cast<float>(i);
        m_board.draw().PlayAnimationByName(eggs[i]->m_sprite, cracks * number, "Hatch");
        m_board.later(cracks * count + leaves * number, [egg = eggs[i]] { egg->hatch(); });
    }
    m_board.later((cracks + leaves) * count, [eggs] {
        for (GroupStaticBlocker* egg : eggs) egg->removeFromSlot(true);
    });
}

}  // namespace

void addPackages(PieceFactory& factory) {
    factory.add(DOUBLE_PACKAGE_1, DOUBLE_PACKAGE_3, makePiece<DoubleStaticBlocker>);
    factory.add(LOCK_UNLOCK_BLOCK, makePiece<LockUnLockBlock>);
    factory.add(LOCK_UNLOCK_BLOCK_OPEN, makePiece<LockUnLockBlock>);
    factory.add(GROUP_STATIC_BLOCKER_1, GROUP_STATIC_BLOCKER_2, makePiece<GroupStaticBlocker>);
}
