#pragma once

#include "catalogue/PieceTypes.h"
#include "fwd.h"

#include <vector>

// How a level ends. It is won when every goal is reached, and lost when the moves run out. After a win the
// moves left become power-ups, and all power-ups go off. The level's win sequence calls these operations
// stage by stage.
class Ending {
public:
    explicit Ending(Quorb::Board& board) : m_board(board) {}

    bool m_inputEnabled = true;
    bool m_isGameFinished = false;
    bool m_waitingForOutOfMoveTimeGui = false;
    bool m_winProgress = false;  // power-ups are going off, one in each step at which nothing moves
    int turnsLeftOnVictory = 0;

    void checkWin();
    void checkLoose();
    void endWaiting();  // tells the level once that the moves ran out
    void onOutOfTurns();
    void onOutOfTime();
    void addMoveTime(int amount);  // gives more moves, and the level goes on

    void winCondition();
    void winExplode();
    bool winBoostersQuorb();
    void skipWinBoostersQuorb() { m_winProgress = false; }
    bool positionWinPowerUpOnBoard();  // true when no power-up is left to place
    void applayCoinEffect(Piece& piece);

    [[nodiscard]] std::vector<EPieceType>& GetWinQuorbPieces() { return m_winQuorbPiecesTypes; }
    [[nodiscard]] std::vector<EPieceType>& GetWinPowerUpTypes() { return m_winPowerUpTypes; }

private:
    void collectWinQuorbPieces();
    void createWinPowerUpTypes();

    Quorb::Board& m_board;
    std::vector<EPieceType> m_winQuorbPiecesTypes;
    std::vector<EPieceType> m_winPowerUpTypes;
};
