#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"
#include "time/Clock.h"

#include <vector>

// Lets pieces fall along their chain of slots and asks for new ones where nothing above can fall.
//
// The model is always ahead: a piece is in its new slot before its fall is first drawn.
class Gravity {
public:
    explicit Gravity(Quorb::Board& board) : board_(board) {}

    int m_fallingBlocks = 0;  // falls that have not landed: no win and no loss before they have
    int m_movingObjects = 0;  // what elements move by themselves
    bool m_checkTruePositionRequired = false;

    void movePieces();
    void movePieceToSlot(Slot& from, Piece& piece, Slot& to, std::vector<Slot*>& path);
    // Returns the time until the landing has settled. `destroy`: it leaves the board at the end, for its goal.
    Seconds DrawFallingMove(
        Piece& piece, Vec2 from, Vec2 to, int order, bool destroy, Slots path, Seconds delay = 0);
    void checkTilesTruePosition();
    void unlockFallingPowerUps();

private:
    void searchColumn(Slot* slot);
    void findFallingPieceForEmptySlot(Slot& slot);

    Quorb::Board& board_;
    std::vector<Slot*> path_;
};
