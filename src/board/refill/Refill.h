#pragma once

#include "fwd.h"

#include <vector>

// Fills the slots into which no piece can fall.
class Refill {
public:
    explicit Refill(Quorb::Board& board) : m_board(board) {}

    void request(Slot& slot, Slots path);
    // Fills the requested slots in random order, because the order decides which piece each slot gets. False
    // when some stay empty and have to be requested again.
    bool createNewPieces();

    struct Picking {
        Slots ignoreSlots = {};
        int colorIndex = -1;  // tiles of this colour (0..5) are left alone
        bool skipEmpty = false;
        bool skipExtraTurn = false;
        bool isPreBooster = false;
        bool avoidNearChibi = false;
    };
    // Up to `amount` cells where a new piece may be put. Plain tiles that no goal collects are
    // replaced first.
    std::vector<Slot*> getOptionalSlotsToPopuplateWithNewPiece(int amount, const Picking& picking);

private:
    struct NewPiece {
        Slot* slot;
        std::size_t path, pathLength;  // the piece's path, as a part of m_paths
        int createdAmount;             // new pieces before this one in the same column
        int order = 0;
    };
    bool createNewPiece(const NewPiece& request);

    Quorb::Board& m_board;
    std::vector<NewPiece> m_piecesForCreation;
    std::vector<Slot*> m_paths;
    std::vector<int> m_created;  // the number of new pieces in each column
};
