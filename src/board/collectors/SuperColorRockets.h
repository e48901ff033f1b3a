#pragma once

#include "fwd.h"
#include "time/Clock.h"

#include <vector>

class SuperColorRocket;

// The rockets that fill up with tiles of their colour. While there are any, turns end only when the board rests.
class SuperColorRockets {
public:
    explicit SuperColorRockets(Quorb::Board& board) : m_board(board) {}

    [[nodiscard]] bool inPlay() const;  // there are some, and goals are still open
    void InitSuperColorRocketData(SuperColorRocket& rocket, int order, int goalCount);
    [[nodiscard]] int GetSuperColorRocketForGoalPiece(const Piece& piece) const;  // -1: none wants it
    bool IncreaseCollectedGoalsInSuperColorRocket(int index);                     // true: it is full
    void RemoveSuperColorRocketWithDelay(float delay, int index);
    void RemoveSuperColorRocketGoalPieceWithEffect(int index, Piece& piece, Piece* trigger);
    void launchReady();  // at rest
    [[nodiscard]] SuperColorRocket* at(int index) const;
    void playFillSound();  // not for every one of many tiles

private:
    Quorb::Board& m_board;
    std::vector<SuperColorRocket*> m_superColorRocketData;  // by order; none where one has been launched
    Seconds m_soundTimeStamp = 0;
};
