#include "goals/Goals.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"

#include <algorithm>

namespace Quorb {

namespace {

// Goals that count a whole family of pieces. These pieces count for the goal even when it is reached.
constexpr struct {
    EPieceType goal, first, last;
} families[] = {
    {COLOR_CHANGING_BLOCKER_GOAL, COLOR_CHANGING_BLOCKER_RED, COLOR_CHANGING_BLOCKER_GOAL},
    {COLOR_CHANGING_BLOCKER_STATIC_GOAL, COLOR_CHANGING_BLOCKER_STATIC_RED,
        COLOR_CHANGING_BLOCKER_STATIC_GOAL},
    {STATE_GROUP_BLOCKER_GOAL, STATE_GROUP_BLOCKER_GOAL, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END},
    {TOTEM_LOCK_BLOCKER_GOAL, TOTEM_LOCK_BLOCKER_UNLOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED},
};
bool takesFamily(EPieceType goal, EPieceType piece) {
    return std::ranges::any_of(families, [&](const auto& family) {
        return family.goal == goal && isWithin(piece, family.first, family.last);
    });
}

}  // namespace

void Goals::sortByCount() {
    std::ranges::stable_sort(
        m_goals, std::ranges::greater(), [](const Goal& goal) { return goal.count.Value(); });
}

int Goals::GetGoalID(const Piece& piece) const {
    const EPieceType countsAs = piece.getGoalType();
    for (int i = 0; i < size(); ++i) {
        const Goal& goal = (*this)[i];
        if (takesFamily(goal.type, countsAs)) return i;
        if ((goal.type == countsAs || isIncludedIn(countsAs, goal.type)) && !goal.reached()) return i;
    }
    return -1;
}

int Goals::GetGoalIdxIfExists(EPieceType type) const {
    const auto found = std::ranges::find(m_goals, type, &Goal::type);
    return found == m_goals.end() ? -1 : static_cast<int>(found - m_goals.begin());
}

int Goals::GetGoalIdx(EPieceType type) const {
    const int index = GetGoalIdxIfExists(type);
    return index != -1 && (*this)[index].reached() ? -1 : index;
}

bool Goals::GoalReached(EPieceType type) const {
    const int index = GetGoalIdxIfExists(type);
    return index == -1 || (*this)[index].reached();
}

bool Goals::IsAllGoalsCompleted() const { return std::ranges::all_of(m_goals, &Goal::reached); }

bool Goals::isSlotHaveGoalClickableNeighbor(const Slot& slot) const {
    return std::ranges::any_of(slot.m_neighborSlots, [&](const Slot* next) {
        return next && next->m_filledWith && next->m_filledWith->isBall() && next->IsLayerEmpty() &&
               Slot::areAdjacent(slot, *next) && GetGoalID(*next->m_filledWith) != -1;
    });
}

void Goals::increaseGoal(int index) {
    if (index < 0 || index >= size()) return;
    Goal& goal = m_goals[static_cast<std::size_t>(index)];
    goal.currentAmount.SetValue(goal.currentAmount.Value() + 1);
    m_board.emitter().LimitDroppersByGoals(*this);
    if (goal.reached()) m_allGoalsCompletedNew = IsAllGoalsCompleted();
}

void Goals::IncrementGoalCount(int index) {
    if (index == -1) return;
    increaseGoal(index);
    m_board.draw().IncrementGoalCount(index);
}

void Goals::raiseGoal(EPieceType type, int by) {
    for (Goal& goal : m_goals)
        if (goal.type == type) goal.count.SetValue(goal.count.Value() + by);
    m_allGoalsCompletedNew = m_allGoalsCompletedNew && IsAllGoalsCompleted();
    m_board.draw().updateGoalsGui();
}

void Goals::adjustGoal(EPieceType type, int count) {
    for (Goal& goal : m_goals)
        if (goal.type == type) goal.count.SetValue(count);
}

}  // namespace Quorb
