#include "Board.h"
#include "catalogue/CreatureTypes.h"
#include "elements/Chain.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>
#include <cstdlib>

namespace {

class BananaCreator;

// A bunch of bananas loses one banana in a turn. As soon as one bunch is empty, the whole vine falls down.
class BananaCluster : public ChainLink {
public:
    using ChainLink::ChainLink;
    BananaCreator* m_bananaCreator = nullptr;  // the head of its vine; null: the bunch hangs on no vine
    bool m_wasHit = false;                     // since the last turn end
    [[nodiscard]] bool isEmpty() const { return m_hitsLeft == 0; }

private:
    static constexpr int MAX_HITS = 5;
    bool onHit(const Hit& hit) override;

    int m_hitsLeft = MAX_HITS;
    OncePerTurn m_hits;
};

class BananaCreator final : public BananaCluster {
public:
    using BananaCluster::BananaCluster;
    void addTail(std::span<const Vec2> tail) override;
    void onBoardAffected() override;
    [[nodiscard]] bool AnimationInProcess() const override { return m_falls; }
    void fall();

private:
    // Seconds until a wave along the vine reaches each bunch. The wave starts at every bunch for which
    // `begins` is true.
    template <class Begins>
    [[nodiscard]] std::vector<float> wave(Begins begins) const;

    std::vector<BananaCluster*> m_bunches = {this};  // along the vine
    bool m_falls = false;
};

class Bananas final : public WaitingFamily<BananaCreator> {
public:
    static constexpr FamilyPlace place = FamilyPlace::bananas;
    explicit Bananas(Quorb::Board&) {}

private:
    void work(const std::vector<BananaCreator*>& ready) override {
        for (BananaCreator* vine : ready) vine->fall();
    }
};

bool BananaCluster::onHit(const Hit& hit) {
    if (!m_bananaCreator || isEmpty() || (!m_hits.pass(m_board.turns()) && !hit.byRocket())) return false;
    m_wasHit = true;
    m_hitsLeft = hit.byRocket() ? 0 : m_hitsLeft - 1;
    const float shows = delayOf(hit);
    m_board.draw().PlayDelayedSound(SOUND_EVENTS_BANANAS_HIT, shows);
    m_board.draw().PlayAnimationByName(m_sprite, shows, "Hit");
    m_board.draw().tell(m_sprite, "Show", m_hitsLeft, shows);
    return false;
}

// ---- The vine -----------------------------------------------------------------------------------

void BananaCreator::addTail(std::span<const Vec2> tail) {
    m_bananaCreator = this;
    for (Slot* slot : chainCells(*this, tail)) {
        auto& bunch = m_board.make<BananaCluster>(BANANA_CLUSTER);
        slot->removeFilled();
        bunch.placeIn(*slot, true);
        bunch.m_bananaCreator = this;
        m_board.draw().rotatePiece(bunch, angleTowards(*slot, *m_bunches.back()->m_inSlot), 0);
        m_bunches.push_back(&bunch);
    }
}

template <class Begins>
std::vector<float> BananaCreator::wave(Begins begins) const {
    std::vector<float> arrives(m_bunches.size());
    for (std::size_t i = 0; i < m_bunches.size(); ++i) {
        std::size_t nearest = m_bunches.size();
        for (std::size_t from = 0; from < m_bunches.size(); ++from)
            if (begins(*m_bunches[from])) nearest = std::min(nearest, std::max(i, from) - std::min(i, from));
        arrives[i] = elementTimes.bananaWave * static_cast<float>(nearest);
    }
    return arrives;
}

void BananaCreator::onBoardAffected() {
    // Nothing comes down while a pinmap hides a part of the vine.
    const auto isHidden = [](const BananaCluster* bunch) { return bunch->m_inSlot->IsUnderPinmap(); };
    if (std::ranges::any_of(m_bunches, &BananaCluster::isEmpty)) {
        if (std::ranges::none_of(m_bunches, isHidden)) m_board.family<Bananas>().add(*this);
    } else if (std::ranges::any_of(m_bunches, &BananaCluster::m_wasHit)) {
        const std::vector<float> swings = wave([](const BananaCluster& bunch) { return bunch.m_wasHit; });
        for (std::size_t i = 0; i < m_bunches.size(); ++i)
            if (swings[i] > 0) m_board.draw().PlayAnimationByName(m_bunches[i]->m_sprite, swings[i], "Swing");
    }
    for (BananaCluster* bunch : m_bunches) bunch->m_wasHit = false;
}

// The bunches burst one after another, the empty one first. The collected piece flies from the last one.
void BananaCreator::fall() {
    const std::vector<float> bursts = wave([](const BananaCluster& bunch) { return bunch.isEmpty(); });
    const auto last = std::ranges::max_element(bursts);
    std::swap(m_sprite, m_bunches[static_cast<std::size_t>(last - bursts.begin())]->m_sprite);
    m_falls = true;
    m_board.draw().RequestPlaySound(SOUND_EVENTS_BANANAS_SPAWN);
    for (std::size_t i = 0; i < m_bunches.size(); ++i)
        m_board.later(m_bunches[i] == this ? *last : bursts[i], [this, bunch = m_bunches[i]] {
            m_board.draw().RequestPlaySound(SOUND_EVENTS_BANANAS_REMOVE);
            m_board.RemovePieceWithEffect(*bunch, nullptr, true);
        });
    const float lasts = *last + elementTimes.bananaWave;
    m_board.later(lasts, [bunches = m_bunches] {
        for (BananaCluster* bunch : bunches) bunch->removeFromSlot(true);
    });
}

}  // namespace

void addBananas(PieceFactory& factory) {
    factory.add(BANANA_CLUSTER, makePiece<BananaCluster>);
    factory.add(BANANA_CREATOR, makePiece<BananaCreator>);
}
