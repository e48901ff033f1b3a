#pragma once

#include "Board.h"
#include "view/HeadlessView.h"

#include <algorithm>

// Plays a level without a screen, in frames of 1/60 s: first the tweens, then the board.
class LevelRunner : private ILevelManager {
public:
    enum class Result { playing, won, lost };

    // The level's number decides which pieces are unlocked.
    LevelRunner(const Level& level, int seed, int number = 1);

    void frame();
    // Runs until the board rests and can be tapped again; false if that never happens.
    bool settle(Seconds atMost = 60);
    void tap(int x, int y) { m_board.click({static_cast<float>(x), static_cast<float>(y)}); }

    [[nodiscard]] Result result() const { return m_result; }
    [[nodiscard]] Quorb::Board& board() { return m_board; }
    [[nodiscard]] Seconds played() const { return m_clock.game(); }
    [[nodiscard]] int explosions() const { return m_explosions; }  // explosions of power-ups so far
    // Most explosions that one tap has caused.
    [[nodiscard]] int longestChain() const { return m_longestChain; }

private:
    [[nodiscard]] int GetCurrentLevel() const override { return m_number; }
    [[nodiscard]] float getChibiComboBallanceMultiplier() const override { return 1.5f; }
    void OnWin() override { m_result = Result::won; }
    void OnOutOfMoveTime() override { m_result = Result::lost; }
    void ActivateNoSwitchObject(float, float) override { m_result = Result::lost; }
    void ReportBoostersExplosion(int count) override {
        m_explosions += count;
        m_longestChain = std::max(m_longestChain, count);
    }

    const int m_number;
    Result m_result = Result::playing;
    int m_explosions = 0;
    int m_longestChain = 0;
    Clock m_clock{Clock::Drive::byHand};
    Tweens m_tweens;
    HeadlessView m_view;
    Quorb::Board m_board;
};
