#pragma once

#include "Board.h"
#include "view/HeadlessView.h"

// Plays a level without a screen, in frames of 1/60 s: first the tweens, then the board.
class LevelRunner : private ILevelManager {
public:
    enum class Result { playing, won, lost };

    LevelRunner(const Level& level, int seed, int number = 1);  // the number decides what is unlocked

    void frame();
    // Runs until the next tap finds a board at rest; false when it never does.
    bool settle(Seconds atMost = 60);
    void tap(int x, int y) { board_.click({static_cast<float>(x), static_cast<float>(y)}); }

    [[nodiscard]] Result result() const { return result_; }
    [[nodiscard]] Quorb::Board& board() { return board_; }
    [[nodiscard]] Seconds played() const { return clock_.game(); }

private:
    [[nodiscard]] int GetCurrentLevel() const override { return number_; }
    [[nodiscard]] float getChibiComboBallanceMultiplier() const override { return 1.5f; }
    void OnWin() override { result_ = Result::won; }
    void OnOutOfMoveTime() override { result_ = Result::lost; }
    void ActivateNoSwitchObject(float, float) override { result_ = Result::lost; }

    const int number_;
    Result result_ = Result::playing;
    Clock clock_{Clock::Drive::byHand};
    Tweens tweens_;
    HeadlessView view_;
    Quorb::Board board_;
};
