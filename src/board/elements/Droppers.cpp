#include "Board.h"
#include "catalogue/FallingTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"
#include "pieces/WidePiece.h"

#include <algorithm>
#include <concepts>

// Pieces that the player has to bring down to the board's lower edge, and pieces that climb at every
// turn end.

namespace {

// All pieces that leave below the board. A piece leaves once it has landed at the edge, nothing falls above
// it, and nothing holds it there. So no tile overtakes another.
class Droppers final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::droppers;
    explicit Droppers(Quorb::Board& board) : m_board(board) {}

    void AddDropper(Piece& piece) { m_droppers.push_back({&piece}); }
    void landsAfter(const Piece& piece, Seconds time);
    void onLevelBuilt() override { addShellsExitObjects(); }
    bool atRest() override { return checkFallingOutDroppers(); }

private:
    struct Entry {
        Piece* piece;
        int falls = 0;
    };
    void addShellsExitObjects();
    bool checkFallingOutDroppers();
    bool checkFallingOut(Piece& dropper);
    [[nodiscard]] bool canFallingOut(const Piece& dropper) const;

    Quorb::Board& m_board;
    std::vector<Entry> m_droppers;
};

// ---- Pieces that leave or climb -----------------------------------------------------------------

template <std::derived_from<Piece> Kind>
class Dropping : public Kind {
public:
    Dropping(Quorb::Board& board, EPieceType type) : Kind(board, type) {
        board.family<Droppers>().AddDropper(*this);
    }
    void onFall(Seconds after, Seconds duration) override {
        this->m_board.template family<Droppers>().landsAfter(*this, after + duration);
    }
    // Boosters can hit the covers over the piece, but not the piece itself.
    [[nodiscard]] bool hasPick() const override {
        return this->m_inSlot && std::ranges::any_of(this->m_inSlot->m_layer,
                                     [](const Piece* layer) { return layer && layer->hasPick(); });
    }
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const override {
        return !this->isPartOfWider() && Kind::isLegalToSpawnCoralBubble();
    }
};

// At every turn end the piece changes places with the one above it.
template <std::derived_from<Piece> Kind>
class Climbing : public Kind {
public:
    using Kind::Kind;
    void changeOnTurn() override {
        Swipes& swipes = this->m_board.swipes();
        if (swipes.IsPieceCanAddToSwipe(*this)) swipes.AddToSwipe(*this);
    }
    [[nodiscard]] Slots getSlotsToSwipe() const override {
        if (!this->m_inSlot) return {};
        return Slots(this->m_inSlot->m_neighborSlots).subspan(static_cast<std::size_t>(EDirection::UP), 1);
    }
    [[nodiscard]] bool endMovingRequired() const override { return true; }
};

using DropperPiece = Dropping<Piece>;
using MultiSlotDropper = Dropping<WidePiece>;
using ClimbingPiece = Dropping<Climbing<Piece>>;

class ClimbingColorAnimatedPiece final : public Climbing<Piece> {
public:
    using Climbing::Climbing;
    void OnSwipe() override { m_board.draw().PlayAnimationsSequence(m_sprite, 0, "Transform", "idle"); }
};

// ---- The way out --------------------------------------------------------------------------------

// Draws arrows below the columns where pieces can leave.
void Droppers::addShellsExitObjects() {
    const auto leavesBelow = [](const Quorb::Goal& goal) { return elementRule(goal.type).leavesBelow; };
    if (std::ranges::none_of(m_board.goals(), leavesBelow)) return;
    for (int x = 0; x < m_board.grid().width(); ++x) {
        int y = m_board.grid().height() - 1;
        while (y >= 0 && !m_board.grid().at(x, y)) --y;
        if (y >= 0 && !m_board.grid().at(x, y)->OutGoingSlot)
            m_board.draw().objAlloc(ExtraItem::SHELL_EXIT, static_cast<float>(x), static_cast<float>(y), 0);
    }
}

bool Droppers::checkFallingOutDroppers() {
    bool left = false;
    for (std::size_t i = m_droppers.size(); i-- > 0;) left |= checkFallingOut(*m_droppers[i].piece);
    return left;
}

// The piece bounces before it leaves. If it falls further meanwhile, only the last landing counts. It also
// waits while something falls above it.
void Droppers::landsAfter(const Piece& piece, Seconds time) {
    const auto entryOf = [this](const Piece& which) {
        const auto found = std::ranges::find(m_droppers, &which, &Entry::piece);
        return found == m_droppers.end() ? nullptr : &*found;
    };
    Entry* const entry = entryOf(piece);
    if (!entry) return;  // the piece has left the board
    m_board.later(time + 2 * m_board.settings().bounceTime, [this, entryOf, &piece, fall = ++entry->falls] {
        const Entry* const landed = entryOf(piece);
        if (!landed || landed->falls != fall || !piece.m_inSlot) return;
        const Gravity& gravity = m_board.gravity();
        const Slot* const right = piece.getAdditionalSlotForColumnSearch();
        if (gravity.fallsAbove(*piece.m_inSlot) || (right && gravity.fallsAbove(*right)))
            landsAfter(piece, 0);
        else
            checkFallingOut(*landed->piece);
    });
}

bool Droppers::checkFallingOut(Piece& dropper) {
    if (!dropper.m_inSlot || dropper.hasBlockingQuorbLayers() || !canFallingOut(dropper)) return false;
    std::erase_if(m_droppers, [&dropper](const Entry& entry) { return entry.piece == &dropper; });
    const Vec2 from = dropper.m_inSlot->m_coord;
    dropper.removeFromSlot(true);
    m_board.gravity().fallOut(dropper, from, from.y + 1, static_cast<int>(from.y));
    return true;
}

// A wide piece may stand where only one of its columns has ended. Then the cell below its other half has to
// be empty.
bool Droppers::canFallingOut(const Piece& dropper) const {
    const Slot& slot = *dropper.m_inSlot;
    const auto below = [](const Slot* cell) { return cell ? cell->neighbor(EDirection::DOWN) : nullptr; };
    const Slot* const left = below(&slot);
    if (!dropper.isPartOfWider()) return !left;
    const Slot* const right = below(m_board.grid().at(slot.x() + 1, slot.y()));
    return (!left || !right) && (!left || !left->m_filledWith) && (!right || !right->m_filledWith);
}

}  // namespace

void addDroppers(PieceFactory& factory) {
    factory.add(DROPPER, makePiece<DropperPiece>);
    factory.add(MULTI_SLOT_DROPPER, makePiece<MultiSlotDropper>);
    factory.add(CLIMBING_BLOCKER, makePiece<ClimbingPiece>);
    factory.add(CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE,
        makePiece<ClimbingColorAnimatedPiece>);
    for (const ElementRule& rule : elementRules())
        if (rule.leavesBelow) factory.addForGoal<Droppers>(rule.type);
}
