#pragma once

#include "powerups/BoosterActivator.h"

#include <memory>

// The armed in-level booster, and the power-ups that go off one after another at the win.
class BoardBoosters {
public:
    explicit BoardBoosters(Quorb::Board& board) : m_board(board) {}

    void SetActiveBooster(std::shared_ptr<BoosterActivator> booster) { m_activeBooster = std::move(booster); }
    void putAway();  // disarms the booster, and tells it so
    [[nodiscard]] const std::shared_ptr<BoosterActivator>& active() const { return m_activeBooster; }
    void OnBoosterActionComplete();  // called when the effect of the active booster has ended
    [[nodiscard]] bool CanBeSelectedShovel() const;
    // Sets off the next power-up. False when none is left; then the win sequence goes on.
    bool clickBoostersQuorb();

private:
    void setOffChibi(Slot& slot);

    Quorb::Board& m_board;
    std::shared_ptr<BoosterActivator> m_activeBooster;
};
