#pragma once

#include "fwd.h"

#include <vector>

// Looks for the best move whenever the board rests, and mixes the tiles when there is none.
class Hints {
public:
    explicit Hints(Quorb::Board& board) : board_(board) {}

    std::vector<Slot*> m_hintMove;  // empty: search again

    void findPossibleMoves();
    void countSteadyTime(bool steady, float deltaTime);  // shows the hint after 5 s, again and again
    [[nodiscard]] bool reshuffling() const { return m_reshuffling; }

    void updateIcons();  // each tile shows the power-up that its group would make
    void resetIcons();

private:
    void startResuffle();
    void onOutOfResuffle();

    Quorb::Board& board_;
    int m_conseciveReshuffle = 0;
    bool m_reshuffling = false;
    float m_timeInSteadyState = 0;
    std::vector<Slot*> group_;  // kept for its memory
};
