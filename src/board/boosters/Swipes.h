#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"

#include <vector>

// What moves or turns by itself between two moves: swapping elements, turning ones, flipping rockets.
class Swipes {
public:
    explicit Swipes(Quorb::Board& board) : m_board(board) {}

    bool m_swiping = false;  // belts or swaps are moving: the board waits
    bool m_rotationRequired = false;
    bool m_flipPiecesRequired = false;

    void AddToSwipe(Piece& piece);  // it changes places in the next swipe step
    [[nodiscard]] bool IsPieceCanAddToSwipe(const Piece& piece) const;
    [[nodiscard]] bool waiting() const { return !m_piecesToSwipe.empty(); }
    void swipePieces(float delay);
    [[nodiscard]] bool isUsed(const Slot& slot) const;  // taken by a swap that still moves

    void rotatePieces();
    void rotatePiece(Piece& piece, EDirection direction, float duration);
    void flipPieces();
    void lockFlipPowerUps();  // until the falls are over

private:
    void swipe(Piece& piece, Slot& to, float delay);

    Quorb::Board& m_board;
    std::vector<Piece*> m_piecesToSwipe;
    std::vector<Slot*> m_swipeUsedSlots;
};
