#pragma once

#include "lessons/Lesson.h"

// The first lesson of all: what a tap does, what is to be collected, and how many moves there are for it.
class QuorbTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;

private:
    void startStep1();
    void startStep2();
    void startStep3();
};
