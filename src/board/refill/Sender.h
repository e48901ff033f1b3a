#pragma once

#include "fwd.h"
#include "refill/Refill.h"
#include "time/Clock.h"
#include "view/Flight.h"

#include <vector>

// Puts new pieces into cells that are taken: the frogs of a stump, the tiles of a snail, the halves of
// a melon.
//
// An element first asks for places, then sends a piece to each. The model changes at once. Taps and the
// level's end wait until all pieces have landed.
class Sender {
public:
    explicit Sender(Quorb::Board& board) : m_board(board) {}

    // Chooses up to `amount` cells for new pieces. With `lowestFirst` the cells are in the right order
    // for `drop`.
    std::vector<Slot*> places(int amount, const Refill::Picking& picking, bool lowestFirst = false);
    // Replaces the piece in the cell. The replaced piece counts for no goal.
    void send(Piece& piece, Slot& to, Flight flight);
    // Like `send`, but the piece falls down the column to the lowest empty cell that it can reach.
    void drop(Piece& piece, Slot& from, const Flight& flight);
    void OnStartSplit(Seconds duration);  // taps and the level's end also wait for this time

    [[nodiscard]] bool isBusy() const { return m_onTheWay > 0; }

private:
    void land();

    Quorb::Board& m_board;
    int m_onTheWay = 0;
};
