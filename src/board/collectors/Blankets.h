#pragma once

#include "catalogue/PieceTypes.h"
#include "fwd.h"

#include <cstdint>
#include <vector>

// Blankets cover a rectangle of cells and are lifted when they have collected their tiles.
class Blankets {
public:
    explicit Blankets(Quorb::Board& board) : m_board(board) {}

    void init(const std::vector<std::uint32_t>& packed);                 // hides what lies below
    [[nodiscard]] int GetBlanketForGoalPiece(const Piece& piece) const;  // -1: no blanket collects it
    bool IncreaseCollectedGoalsInBlanket(int index);                     // true: the blanket is complete
    void RemoveBlanketWithDelay(float delay);
    void RemoveBlanketGoalPieceWithEffect(int index, Piece& piece, Piece* trigger);
    [[nodiscard]] bool IsBlanketRemovalInProgress() const;
    void removeGoalCompletedBlankets();  // called when the board rests

private:
    struct Blanket {
        EPieceType GoalType = EPieceType::UNKNOWN;
        int GoalCount = 0;
        int CountOfCollectedGoals = 0;
        bool lifted = false;
        [[nodiscard]] bool AllGoalsCollected() const { return CountOfCollectedGoals >= GoalCount; }
    };
    Quorb::Board& m_board;
    std::vector<Blanket> m_blankets;
    bool m_readyToRemoveBlanket = false;
};
