#pragma once

#include "base/ProtectedInt.h"
#include "fwd.h"

#include <utility>

enum class TurnEndType {
    UNDEFINED,
    TURN,        // a tap or booster used a move
    NO_TURN,     // a booster acted without using one
    JEMS_WHEEL,  // a super hit that no tap made
};

// Moves, and what ends a turn. Taps and boosters only record what they did; the board's next steps
// do the rest.
class Turns {
public:
    explicit Turns(Quorb::Board& board) : m_board(board) {}

    bool m_slotAffected = false;  // the last tap did something
    bool m_turnAffected = false;  // it used a move
    bool m_superHitNoclick = false;
    int m_addedMovesFromPieces = 0;  // still on their way to the counter, which doesn't show them yet
    bool m_turnEndInvoked = false;   // the board has not rested since
    bool m_endMovingRequiredPiecesExists = false;  // taps wait until every movement has ended

    [[nodiscard]] int GetTurnsLeft() const { return m_turnsLeft.Value(); }
    // Moves that super colour rockets have postponed are used, though not counted yet.
    [[nodiscard]] bool canMove() const { return GetTurnsLeft() > m_postponedMoves; }
    // The next step has yet to read what the last tap did: another tap would hide it.
    [[nodiscard]] bool isTapUnread() const { return m_slotAffected || m_turnAffected; }
    [[nodiscard]] int turnsMade() const { return m_turnsMade; }
    void setTurnsLeft(int turns) { m_turnsLeft.SetValue(turns); }
    void drawMoveTime();  // shows the moves left
    void changeTurn();    // counts one move

    // Counts a used move. While super colour rockets collect, moves are postponed; `forceInvoke`
    // counts all of them.
    void tryTurnAffected(bool forceInvoke);
    void tryInvokeTurnEnd(TurnEndType kind, bool forceInvoke);
    void endTurns();  // makes the turn ends that the flags ask for
    // Turn ends after taps and boosters, with or without a move.
    [[nodiscard]] int ends() const { return m_ends; }
    // Called when the board rests: makes the turn end that was postponed. True when there was one.
    bool runPostponed();

private:
    void turnEndNormal();
    void tellEveryPiece(void (Piece::*hook)());

    Quorb::Board& m_board;
    Quorb::ProtectedInt m_turnsLeft;
    int m_turnsMade = 0;
    TurnEndType m_checkSuperColorRocketLateChangeTurn = TurnEndType::UNDEFINED;
    int m_postponedMoves = 0;
    int m_ends = 0;
};

// Lets the first hit through, and no other until the turn has ended.
class OncePerTurn {
public:
    bool pass(const Turns& turns) { return std::exchange(m_last, turns.ends()) != turns.ends(); }

private:
    int m_last = -1;
};
