#pragma once

#include "base/ProtectedInt.h"
#include "catalogue/PieceTypes.h"
#include "fwd.h"

#include <vector>

namespace Quorb {

struct Goal {
    EPieceType type = EPieceType::UNKNOWN;
    ProtectedInt count;
    ProtectedInt currentAmount;
    [[nodiscard]] bool reached() const { return currentAmount.Value() >= count.Value(); }
};

// The goals of the level, and how many pieces have been collected. Everywhere else a goal is named by its
// place in this list; -1: no goal.
class Goals {
public:
    explicit Goals(Board& board) : m_board(board) {}
    void set(std::vector<Goal> goals) { m_goals = std::move(goals); }
    void sortByCount();

    [[nodiscard]] auto begin() const { return m_goals.begin(); }
    [[nodiscard]] auto end() const { return m_goals.end(); }
    [[nodiscard]] int size() const { return static_cast<int>(m_goals.size()); }
    [[nodiscard]] const Goal& operator[](int index) const { return m_goals[static_cast<std::size_t>(index)]; }

    [[nodiscard]] int GetGoalID(const Piece& piece) const;  // the goal that the piece counts for now
    [[nodiscard]] int GetGoalIdx(EPieceType type) const;    // the open goal of exactly this type
    // The goal of exactly this type, open or reached.
    [[nodiscard]] int GetGoalIdxIfExists(EPieceType type) const;
    [[nodiscard]] bool GoalReached(EPieceType type) const;  // also true when the level has no such goal
    [[nodiscard]] bool IsAllGoalsCompleted() const;
    // True once the last open goal has been reached.
    [[nodiscard]] bool allReached() const { return m_allGoalsCompletedNew; }
    [[nodiscard]] bool isSlotHaveGoalClickableNeighbor(const Slot& slot) const;

    void increaseGoal(int index);
    void IncrementGoalCount(int index);  // the view shows the new count at once
    void adjustGoal(EPieceType type, int count);
    void raiseGoal(EPieceType type, int by);  // asks for more pieces, since some elements grow, such as water

private:
    Board& m_board;
    std::vector<Goal> m_goals;
    bool m_allGoalsCompletedNew = false;
};

}  // namespace Quorb
