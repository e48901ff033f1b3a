#include "collectors/Gathering.h"

#include "Board.h"

Gathered countGathered(Piece& tile, float arrives) {
    Quorb::Board& board = tile.m_board;
    tile.m_underPlacePowerUpEffect = true;
    if (const int blanket = board.blankets().GetBlanketForGoalPiece(tile); blanket != -1) {
        if (board.blankets().IncreaseCollectedGoalsInBlanket(blanket))
            board.blankets().RemoveBlanketWithDelay(arrives);
        return {.blanket = blanket};
    }
    if (const int rocket = board.rockets().GetSuperColorRocketForGoalPiece(tile); rocket != -1) {
        if (board.rockets().IncreaseCollectedGoalsInSuperColorRocket(rocket))
            board.rockets().RemoveSuperColorRocketWithDelay(arrives, rocket);
        return {.rocket = rocket};
    }
    const int goal = board.goals().GetGoalID(tile);
    board.goals().increaseGoal(goal);
    return {.goal = goal};
}
