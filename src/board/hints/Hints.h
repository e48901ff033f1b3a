#pragma once

#include "fwd.h"

#include <vector>

// Looks for the best move whenever the board rests, and mixes the tiles when there is none.
class Hints {
public:
    explicit Hints(Quorb::Board& board) : m_board(board) {}

    std::vector<Slot*> m_hintMove;  // empty: search again

    void findPossibleMoves();
    void countSteadyTime(bool steady, float deltaTime);  // shows the hint after 5 s, again and again
    [[nodiscard]] bool reshuffling() const { return m_reshuffling || m_landing > 0; }  // the board waits

    void updateIcons();  // each tile shows the power-up that its group would make
    void resetIcons();

private:
    void startResuffle();
    void onOutOfResuffle();

    Quorb::Board& m_board;
    int m_conseciveReshuffle = 0;
    bool m_reshuffling = false;  // the notes about it are shown
    std::size_t m_landing = 0;   // tiles on their way
    float m_timeInSteadyState = 0;
    std::vector<Slot*> m_group;  // kept to reuse its memory
};
