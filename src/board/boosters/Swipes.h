#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

// Elements that move or turn by themselves between two moves: swapping ones, turning ones, flipping rockets.
class Swipes {
public:
    explicit Swipes(Quorb::Board& board) : m_board(board) {}

    bool m_swiping = false;  // belts or swaps are moving: the board waits
    bool m_rotationRequired = false;
    bool m_flipPiecesRequired = false;

    void AddToSwipe(Piece& piece);  // the piece changes places in the next swipe step
    [[nodiscard]] bool IsPieceCanAddToSwipe(const Piece& piece) const;
    [[nodiscard]] bool waiting() const { return !m_piecesToSwipe.empty(); }
    void swipePieces(float delay);
    [[nodiscard]] bool isUsed(const Slot& slot) const;  // whether a running swap uses the slot

    void rotatePieces();
    void rotatePiece(Piece& piece, EDirection direction, float duration);
    void flipPieces();
    void lockFlipPowerUps();  // rockets refuse taps until the falls are over

private:
    void swipe(Piece& piece, Slot& to, float delay);

    Quorb::Board& m_board;
    std::vector<Piece*> m_piecesToSwipe;
    std::vector<Slot*> m_swipeUsedSlots;
};
