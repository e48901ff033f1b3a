#pragma once

#include "lessons/Lesson.h"

// Pineapples are picked by what pops beside them.
class PineapplesTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;
};
