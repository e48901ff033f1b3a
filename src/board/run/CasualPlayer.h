#pragma once

#include "run/GreedyPlayer.h"

// Plays as most people do in the evening: every second tap is the best one. The others are the first thing
// that catches the eye, a power-up or the biggest group. The levels' curve is measured by how often this
// player wins at the first try.
class CasualPlayer {
public:
    explicit CasualPlayer(Quorb::Board& board, GreedyPlayer::Knows knows = GreedyPlayer::Knows::everyPiece)
        : m_board(board), m_attentive(board, knows) {}
    [[nodiscard]] Slot* choose();  // null when nothing can be tapped

private:
    Quorb::Board& m_board;
    GreedyPlayer m_attentive;
    bool m_looks = false;
};
