#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

namespace {

constexpr int activeTypesFrom =
    STATE_GROUP_BLOCKER_ON_VERTICAL_START - STATE_GROUP_BLOCKER_OFF_VERTICAL_START;

bool IsNotActive(EPieceType type) {
    return isWithin(type, STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END);
}

// One part of a row or column of blockers. The whole row disappears once each of its parts has been
// switched on.
class StateGroupBlocker final : public Piece {
public:
    using Piece::Piece;
    [[nodiscard]] bool AnimationInProcess() const override { return m_transform_in_process; }
    static void explodeFullGroups(Quorb::Board& board);

private:
    bool onHit(const Hit& hit) override;
    void start_transform();

    bool m_transform_in_process = false;
};

bool StateGroupBlocker::onHit(const Hit& hit) {
    if (!IsNotActive(m_type) || std::exchange(m_transform_in_process, true)) return false;
    m_board.later(delayOf(hit), [this] { start_transform(); });
    return false;
}

void StateGroupBlocker::start_transform() {
    m_type = m_type + activeTypesFrom;
    changeSprite(m_board.draw().objAlloc(m_type, -1, -1));
    setTruePosition();
    m_board.draw().RequestPlaySound(SOUND_EVENTS_INCUBATOR_HATCHING);
    m_board.draw().PlayAnimationByName(m_sprite, 0, "Transform", 2 * elementTimes.stateGroupSwitch);
    m_board.later(elementTimes.stateGroupSwitch, [this] {
        m_transform_in_process = false;
        explodeFullGroups(m_board);
    });
}

bool beginsOrEndsRow(EPieceType type) {
    constexpr int partsOfRow = 3;  // start, middle, end
    return isWithin(type, STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END) &&
           (type - STATE_GROUP_BLOCKER_OFF_VERTICAL_START) % partsOfRow != 1;
}

// Returns the cells from a row's start, which is on, to its end. Returns none while a part of the row is off,
// or a piece in between can't be removed yet.
//
// Rows may cross. The middle part of another row is removed with this one, whether it is on or off. The start
// or end of another row stays, because that row could never be completed without it.
std::vector<Slot*> fullGroupFrom(Slot& start) {
    const bool lies = start.m_filledWith->m_type == STATE_GROUP_BLOCKER_ON_HORIZONTAL_START;
    const EPieceType off =
        lies ? STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START : STATE_GROUP_BLOCKER_OFF_VERTICAL_START;
    const EPieceType offEnd =
        lies ? STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END : STATE_GROUP_BLOCKER_OFF_VERTICAL_END;
    const EPieceType end = lies ? STATE_GROUP_BLOCKER_ON_HORIZONTAL_END : STATE_GROUP_BLOCKER_ON_VERTICAL_END;
    const Grid& grid = start.m_board.grid();
    std::vector<Slot*> cells;
    for (int x = start.x(), y = start.y(); grid.contains(x, y); lies ? ++x : ++y) {
        Slot* const slot = grid.at(x, y);
        if (!slot || !slot->m_filledWith) continue;
        const Piece& piece = *slot->m_filledWith;
        if (piece.m_type == STATE_GROUP_BLOCKER_GOAL) continue;  // is being removed with another row
        if (slot->isCovered() || isWithin(piece.m_type, off, offEnd) || piece.isPartOfWider()) return {};
        if (piece.rule().goal == STATE_GROUP_BLOCKER_GOAL && piece.AnimationInProcess()) return {};
        if (slot != &start && piece.m_type != end && beginsOrEndsRow(piece.m_type)) continue;
        cells.push_back(slot);
        if (piece.m_type == end) return cells;
    }
    return {};
}

void StateGroupBlocker::explodeFullGroups(Quorb::Board& board) {
    constexpr float settles = 0.3f;
    for (Slot* start : board.grid().byRows()) {
        const EPieceType type = start->m_filledWith ? start->m_filledWith->m_type : UNKNOWN;
        if (type != STATE_GROUP_BLOCKER_ON_HORIZONTAL_START && type != STATE_GROUP_BLOCKER_ON_VERTICAL_START)
            continue;
        const std::vector<Slot*> cells = fullGroupFrom(*start);
        if (cells.empty()) continue;
        board.draw().RequestPlaySound(SOUND_EVENTS_INCUBATOR_COLLECT);
        std::vector<Piece*> parts;
        for (Slot* slot : cells) {
            Piece& piece = *slot->m_filledWith;
            if (piece.rule().goal == STATE_GROUP_BLOCKER_GOAL) {
                static_cast<StateGroupBlocker&>(piece).gives(
                    STATE_GROUP_BLOCKER_GOAL, {.source = HitSource::booster});
                piece.m_type = STATE_GROUP_BLOCKER_GOAL;
                board.RemovePieceWithEffect(piece, nullptr, false);
                parts.push_back(&piece);
            } else {  // other pieces between the parts are removed, too
                board.RemovePieceWithEffect(piece, nullptr, true);
                slot->removeFilled();
            }
        }
        const float lasts = elementTimes.stateGroupRemoval;
        board.times().SetBlockerAnimationTimeStamp(board.times().GetTime() + lasts + settles);
        board.later(lasts, [parts, &board] {
            for (Piece* part : parts) part->removeFromSlot(true);
            explodeFullGroups(board);  // another row may have waited for this one
        });
    }
}

}  // namespace

void addStateGroups(PieceFactory& factory) {
    factory.add(STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END,
        makePiece<StateGroupBlocker>);
}
