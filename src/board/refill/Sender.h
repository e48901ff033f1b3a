#pragma once

#include "fwd.h"
#include "refill/Refill.h"
#include "time/Clock.h"
#include "view/Flight.h"

#include <vector>

// Brings new pieces into cells that are taken: the sprites of a stump, the tiles of a snail, the halves of a melon.
//
// An element asks for places, then sends a piece to each. The model changes at once; taps and the level's end wait
// until everything has landed.
class Sender {
public:
    explicit Sender(Quorb::Board& board) : m_board(board) {}

    // Up to `amount` cells. With `lowestFirst` they are in the order in which pieces that drop should be sent.
    std::vector<Slot*> places(int amount, const Refill::Picking& picking, bool lowestFirst = false);
    // Takes the place of what stands in the cell, which counts for nothing.
    void send(Piece& piece, Slot& to, Flight flight);
    // The same, but it goes down the column as far as the cell is empty.
    void drop(Piece& piece, Slot& from, const Flight& flight);
    void OnStartSplit(Seconds duration);  // something else is on its way so long

    [[nodiscard]] bool isBusy() const { return m_onTheWay > 0; }

private:
    void land();

    Quorb::Board& m_board;
    int m_onTheWay = 0;
};
