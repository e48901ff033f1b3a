#include "Board.h"
#include "catalogue/CreatureTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

namespace {

// A doll can be collected only while it dances, except by a super colour rocket.
class HulaDoll final : public Piece {
public:
    HulaDoll(Quorb::Board& board, EPieceType type);
    [[nodiscard]] bool hasPick() const override {
        return !m_rests || (m_inSlot && m_inSlot->hasLayerToPick());
    }
    [[nodiscard]] bool answersTo(EPieceType) const override { return !m_rests; }
    [[nodiscard]] bool AnimationInProcess() const override { return m_leaves; }
    void show();

    bool m_rests = true;
    bool m_shownAtRest = true;
    bool m_leaves = false;

private:
    bool onHit(const Hit& hit) override;
};

// Decides which dolls dance: two of them, or one if there are only two. A single doll dances for two turns
// and rests for one.
class HulaDollManager final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::hulaDolls;
    explicit HulaDollManager(Quorb::Board& board) : m_board(board) {}

    void ChangeTurn();
    void chooseAnew() { m_turnsLeft = 0; }  // the dancers are chosen anew at the next turn end
    void onLevelBuilt() override { ChangeTurn(); }
    void onTurnEnd(TurnEndType kind) override {
        if (kind == TurnEndType::TURN) ChangeTurn();
    }
    void onUncovered(Slots slots) override {
        const auto isDoll = [](const Slot* slot) {
            return slot->m_filledWith && slot->m_filledWith->m_type == HULA_DOLL;
        };
        if (std::ranges::any_of(slots, isDoll)) ChangeTurn();
    }

private:
    using Dolls = std::vector<HulaDoll*>;
    void takeTurns(HulaDoll& one, HulaDoll& other);
    void chooseTwo(const Dolls& dolls);
    HulaDoll& draw(Dolls& from);  // takes a random doll out of `from`

    Quorb::Board& m_board;
    int m_turnsLeft = 0;  // turns until others dance
};

// ---- A doll -------------------------------------------------------------------------------------

HulaDoll::HulaDoll(Quorb::Board& board, EPieceType type) : Piece(board, type) {
    board.family<HulaDollManager>();
}

bool HulaDoll::onHit(const Hit& hit) {
    if (m_leaves || (m_rests && !hit.byRocket())) return false;
    m_leaves = true;
    m_board.family<HulaDollManager>().chooseAnew();
    const float after = delayOf(hit);
    m_board.draw().PlayAnimationByName(m_sprite, after, "Collect", elementTimes.dollCollect);
    m_board.later(after + elementTimes.dollCollect, [this] {
        m_board.playThrottled(SOUND_EVENTS_HULA_DOLL_REMOVE);
        m_board.RemovePieceWithEffect(*this, nullptr, true);
        removeFromSlot(true);
    });
    return false;
}

void HulaDoll::show() {
    m_shownAtRest = m_rests;
    m_board.draw().tell(m_sprite, "Show", m_rests ? 0 : 1);
    m_board.draw().PlayAnimationByName(m_sprite, 0, m_rests ? "Idle" : "Active");
}

// ---- All of them --------------------------------------------------------------------------------

void HulaDollManager::ChangeTurn() {
    Dolls dolls;
    for (const Slot* slot : m_board.grid().slots())
        if (Piece* piece = slot->m_filledWith; piece && piece->m_type == HULA_DOLL && !slot->isCovered())
            if (auto* doll = static_cast<HulaDoll*>(piece); !doll->m_leaves) dolls.push_back(doll);
    if (dolls.empty()) return;

    constexpr int dances = 2;  // turns in which a single doll dances
    if (dolls.size() == 1) {
        m_turnsLeft = m_turnsLeft == 0 ? dances : m_turnsLeft - 1;
        dolls[0]->m_rests = m_turnsLeft == 0;
    } else if (dolls.size() == 2) {
        takeTurns(*dolls[0], *dolls[1]);
    } else if (m_turnsLeft > 0) {
        --m_turnsLeft;
    } else {
        m_turnsLeft = 1;
        chooseTwo(dolls);
    }

    // When a doll starts to dance, the dancing ones start again, so that all keep time.
    const bool somebodyBegins = std::ranges::any_of(
        dolls, [](const HulaDoll* doll) { return !doll->m_rests && doll->m_shownAtRest; });
    for (HulaDoll* doll : dolls)
        if (doll->m_rests != doll->m_shownAtRest || (somebodyBegins && !doll->m_rests)) doll->show();
}

void HulaDollManager::takeTurns(HulaDoll& one, HulaDoll& other) {
    if (one.m_rests == other.m_rests) {
        one.m_rests = m_board.sideRandom().next(2) == 0;
        other.m_rests = !one.m_rests;
        m_turnsLeft = 0;
    }
    if (m_turnsLeft-- > 0) return;
    m_turnsLeft = 1;
    std::swap(one.m_rests, other.m_rests);
}

HulaDoll& HulaDollManager::draw(Dolls& from) {
    const auto drawn = from.begin() + m_board.sideRandom().next(static_cast<int>(from.size()));
    HulaDoll& doll = **drawn;
    from.erase(drawn);
    return doll;
}

// Chooses two dolls that have rested. If only one has rested, a random other doll joins it.
void HulaDollManager::chooseTwo(const Dolls& dolls) {
    Dolls rested;
    for (HulaDoll* doll : dolls)
        if (std::exchange(doll->m_rests, true)) rested.push_back(doll);
    if (rested.empty()) rested = dolls;
    HulaDoll& first = draw(rested);
    if (rested.empty()) {
        rested = dolls;
        std::erase(rested, &first);
    }
    first.m_rests = draw(rested).m_rests = false;
}

}  // namespace

void addHulaDolls(PieceFactory& factory) { factory.add(HULA_DOLL, makePiece<HulaDoll>); }
