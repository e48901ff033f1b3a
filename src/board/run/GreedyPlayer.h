#pragma once

#include "fwd.h"

// Plays like somebody who looks at the whole board but doesn't think ahead: always the tap that brings most
// right now.
class GreedyPlayer {
public:
    // A player who meets a piece for the first time goes only for the pieces that the goals show. He doesn't
    // know yet which other pieces lead to them.
    enum class Knows { everyPiece, goalsOnly };
    explicit GreedyPlayer(Quorb::Board& board, Knows knows = Knows::everyPiece)
        : m_board(board), m_knows(knows) {}
    [[nodiscard]] Slot* choose();  // null when nothing can be tapped

private:
    [[nodiscard]] Slot* neighborOfArmed() const;
    [[nodiscard]] float worthOfPop(Slots group) const;
    [[nodiscard]] float worthOfPowerUp(const Slot& slot) const;
    [[nodiscard]] float worthOfHit(const Slot& slot) const;
    [[nodiscard]] float worthOfFallAbove(const Slot& slot) const;
    [[nodiscard]] bool leadsToGoal(const Piece& piece) const;

    Quorb::Board& m_board;
    const Knows m_knows;
    Slot* m_armed = nullptr;  // the chibi that the player has tapped last
};
