#pragma once

#include "input/Input.h"
#include "time/Clock.h"

#include <glm/common.hpp>

// Moves a finger quickly from one place to another. This takes the same time however long the frames are:
// each frame sees what the finger has done meanwhile. `makeFrame` makes one frame of the length `frame`.
template <class MakeFrame>
void flick(Input& input, glm::vec2 from, glm::vec2 to, Seconds frame, const MakeFrame& makeFrame) {
    constexpr Seconds begins = 0.02, lasts = 0.12, between = 0.008;
    Seconds told = begins;
    input.press(from, 1);
    for (Seconds now = frame;; now += frame) {
        for (; told <= std::min(now, begins + lasts); told += between)
            input.move(glm::mix(from, to, static_cast<float>((told - begins) / lasts)), 1);
        if (now >= begins + lasts) break;
        makeFrame();
    }
    input.release(1);
    makeFrame();
}
