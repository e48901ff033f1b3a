#pragma once

#include "fwd.h"
#include "time/Clock.h"

#include <vector>

class SuperColorRocket;

// The rockets that fill up with tiles of their colour. While there are any, turns end only when the
// board rests.
class SuperColorRockets {
public:
    explicit SuperColorRockets(Quorb::Board& board) : m_board(board) {}

    [[nodiscard]] bool inPlay() const;  // there are rockets, and goals are still open
    void InitSuperColorRocketData(SuperColorRocket& rocket, int order, int goalCount);
    [[nodiscard]] int GetSuperColorRocketForGoalPiece(const Piece& piece) const;  // -1: no rocket collects it
    bool IncreaseCollectedGoalsInSuperColorRocket(int index);                     // true: it is full
    void RemoveSuperColorRocketWithDelay(float delay, int index);
    void RemoveSuperColorRocketGoalPieceWithEffect(int index, Piece& piece, Piece* trigger);
    void launchReady();  // called when the board rests
    [[nodiscard]] SuperColorRocket* at(int index) const;
    void playFillSound();  // at most once in 0.5 s, however many tiles arrive

private:
    Quorb::Board& m_board;
    // The rockets in the order in which they fill up. Null: the rocket has been launched.
    std::vector<SuperColorRocket*> m_superColorRocketData;
    Seconds m_soundTimeStamp = 0;
};
