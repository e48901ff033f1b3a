#pragma once

#include "lessons/Lesson.h"

class PowerUpPiece;

// Explains the Rainbow Pearl in two steps. When the first power-up has gone off, the lesson says what fills
// Pip's shell. When a pearl has come, it says how pearls are used. The second step may come levels later.
class ChibiTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;
    void endWhithWon() override;

private:
    void startStep1(PowerUpPiece& tapped);
    void handlePowerUpClicked();
    void handleFinishStep1();
    void startStep2();
    void timerEndHandler2();
    void handleChibiClick(const std::vector<Vec2>& neighbors);
    void handleHintTilesClick();
    [[nodiscard]] bool isGameFinish() const override;
    [[nodiscard]] std::vector<Vec2> getChibiNeighbors(const Slot& pearl) const;
    [[nodiscard]] std::vector<Vec2> getChibiNeighborsThatIsGoal(std::vector<Vec2> neighbors) const;
    [[nodiscard]] std::string step1Name() const { return m_entry.InGameName + "_STEP_1"; }

    bool m_step1Begun = false, m_step1Completed = false, m_step2Completed = false;
    bool m_pearlCame = false;
};
