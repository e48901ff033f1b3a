#pragma once

#include "lessons/Lesson.h"

// Explains that pineapples are picked by popping tiles beside them.
class PineapplesTutorial final : public Lesson {
public:
    using Lesson::Lesson;
    void Start() override;
};
