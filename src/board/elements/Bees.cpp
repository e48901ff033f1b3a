#include "Board.h"
#include "catalogue/CreatureTypes.h"
#include "elements/Chain.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// A bee sleeps on its way to the hive until a hit wakes it.
class Bee final : public ChainLink {
public:
    using ChainLink::ChainLink;
    bool m_hasHive = false;
    bool m_activated = false;

private:
    bool onHit(const Hit& hit) override {
        if (!m_hasHive) return false;
        m_activated = true;
        m_board.draw().PlayAnimationByName(m_sprite, delayOf(hit), "Wake");
        return false;
    }
};

// The hive's bees stand in a line. After a move, the line comes one cell nearer for each bee that was woken.
// The hive is collected when all bees are home.
class Hive final : public Piece {
public:
    using Piece::Piece;
    void addTail(std::span<const Vec2> tail) override;
    void onBoardAffected() override;
    [[nodiscard]] bool hasPick() const override { return m_inSlot && m_inSlot->hasLayerToPick(); }

    [[nodiscard]] bool AnimationInProcess() const override { return m_pulls > 0; }

    void pullBees();

private:
    void startPull();
    void endPull();
    void turnBees();
    void drawPath();
    void showPathEnd();

    std::vector<Bee*> m_bees;              // the bee nearest to the hive first
    std::vector<ViewObject> m_bakgrounds;  // the pictures of the path below the bees
    int m_pulls = 0;  // steps that the line still has to make, including the one that it is making
};

class Hives final : public WaitingFamily<Hive> {
public:
    static constexpr FamilyPlace place = FamilyPlace::hives;
    explicit Hives(Quorb::Board&) {}

private:
    void work(const std::vector<Hive*>& ready) override {
        for (Hive* hive : ready) hive->pullBees();
    }
};

// ---- The line -----------------------------------------------------------------------------------

void Hive::addTail(std::span<const Vec2> tail) {
    for (Slot* slot : chainCells(*this, tail)) {
        auto& bee = m_board.make<Bee>(BEE);
        bee.m_hasHive = true;
        slot->removeFilled();
        bee.placeIn(*slot, true);
        m_bees.push_back(&bee);
    }
    turnBees();
    drawPath();
}

void Hive::turnBees() {
    static constexpr std::string_view looks[] = {"Left", "Right", "Up", "Down"};  // by EDirection
    const Slot* before = m_inSlot;
    for (const Bee* bee : m_bees) {
        const EDirection ahead = bee->m_inSlot->getSlotDirection(*before);
        m_board.draw().PlayAnimationByName(bee->m_sprite, 0, looks[static_cast<std::size_t>(ahead)]);
        before = bee->m_inSlot;
    }
}

void Hive::drawPath() {
    constexpr float depth = 0.999f;
    std::vector<int> angles;
    const Slot* before = m_inSlot;
    for (const Bee* bee : m_bees) {
        angles.push_back(static_cast<int>(angleTowards(*bee->m_inSlot, *before)));
        before = bee->m_inSlot;
    }
    for (std::size_t i = 0; i < m_bees.size(); ++i) {
        const Vec2 cell = m_bees[i]->m_inSlot->m_coord;
        const int next = angles[std::min(i + 1, angles.size() - 1)];
        m_bakgrounds.push_back(m_board.draw().objAlloc(ExtraItem::BEE_BACKGROUND, cell.x, cell.y, depth));
        m_board.draw().tell(
            m_bakgrounds.back(), "SetPathRotation", std::string_view(fmt::format("{} {}", angles[i], next)));
    }
    showPathEnd();
}

void Hive::showPathEnd() {
    if (!m_bakgrounds.empty()) m_board.draw().tell(m_bakgrounds.back(), "SetThisLast");
}

// ---- The way home -------------------------------------------------------------------------------

void Hive::onBoardAffected() {
    // The line waits while a pinmap hides a part of it.
    const auto isHidden = [](const Bee* bee) { return bee->m_inSlot->IsUnderPinmap(); };
    if (std::ranges::any_of(m_bees, &Bee::m_activated) && std::ranges::none_of(m_bees, isHidden))
        m_board.family<Hives>().add(*this);
}

void Hive::pullBees() {
    for (Bee* bee : m_bees) m_pulls += std::exchange(bee->m_activated, false);
    startPull();
}

void Hive::startPull() {
    Quorb::IDraw& draw = m_board.draw();
    const Slot* before = m_inSlot;
    for (const Bee* bee : m_bees) {
        const Vec2 cell = before->m_coord;
        draw.MoveObject(bee->m_sprite, cell.x, cell.y, bee->getZOrder(cell.y), 0, elementTimes.beeMove, true);
        before = bee->m_inSlot;
    }
    draw.PlayAnimationByName(m_bees.front()->m_sprite, 0, "Home", elementTimes.beeMove);
    draw.RequestPlaySound(SOUND_EVENTS_BEE_MOVE);
    draw.PlayAnimationByName(m_sprite, elementTimes.beeMove / 2, "Active");
    m_board.later(elementTimes.beeMove, [this] { endPull(); });
}

// Ends a step of the line: puts the bees into their new cells. Until now they have filled their old cells, so
// that nothing could fall into the line.
void Hive::endPull() {
    Bee& home = *m_bees.front();
    Slot* free = home.m_inSlot;
    home.removeFromSlot(false);
    m_board.draw().objHideAndDealloc(home.m_sprite);
    m_bees.erase(m_bees.begin());
    for (Bee* bee : m_bees) {
        Slot* const left = bee->m_inSlot;
        bee->removeFromSlot(false);
        bee->placeIn(*free, true);
        free = left;
    }
    turnBees();
    m_board.draw().tell(m_bakgrounds.back(), "DestroyIt");
    m_bakgrounds.pop_back();
    showPathEnd();
    --m_pulls;
    if (!m_bees.empty()) {
        if (m_pulls > 0) startPull();
        return;
    }
    m_board.RemovePieceWithEffect(*this, nullptr, true);
    removeFromSlot(true);
}

}  // namespace

void addBees(PieceFactory& factory) {
    factory.add(BEE, makePiece<Bee>);
    factory.add(HIVE, makePiece<Hive>);
}
