#pragma once

#include "lessons/Lesson.h"

// Explains the pickaxe: it is taken from beside the board, and strikes one cell without using up a move.
class PickaxeTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;

private:
    void startStep1();
    void startStep2();
    void handleBoosterButtonClick(const std::string& button);
    void tutorialCompleted();

    enum class WaitsFor { nothing, pickaxe, strike } m_waitsFor = WaitsFor::nothing;
};
