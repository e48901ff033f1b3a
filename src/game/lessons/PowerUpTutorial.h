#pragma once

#include "lessons/Lesson.h"

// Explains power-ups: a group that is large enough becomes one, and the next tap sets it off.
class PowerUpTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;

private:
    void startStep1();
    void startStep2();
    void startStep3();
    [[nodiscard]] std::vector<Vec2> findTheCreatedPowerupSlot() const;
};
