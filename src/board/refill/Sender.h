#pragma once

#include "fwd.h"
#include "refill/Refill.h"
#include "time/Clock.h"
#include "view/Flight.h"

#include <vector>

// Brings new pieces into cells that are taken: the frogs of a stump, the tiles of a snail, the
// halves of a melon.
//
// An element asks for places, then sends a piece to each. The model changes at once; taps and the
// level's end wait until everything has landed.
class Sender {
public:
    explicit Sender(Quorb::Board& board) : m_board(board) {}

    // Up to `amount` cells. With `lowestFirst` they are in the order in which pieces that drop
    // should be sent.
    std::vector<Slot*> places(int amount, const Refill::Picking& picking, bool lowestFirst = false);
    // Puts the piece in place of what stands in the cell, which counts for no goal.
    void send(Piece& piece, Slot& to, Flight flight);
    // The same, but the piece goes down the column to the lowest empty cell that it can get to.
    void drop(Piece& piece, Slot& from, const Flight& flight);
    void OnStartSplit(Seconds duration);  // the level also waits this long for something else

    [[nodiscard]] bool isBusy() const { return m_onTheWay > 0; }

private:
    void land();

    Quorb::Board& m_board;
    int m_onTheWay = 0;
};
