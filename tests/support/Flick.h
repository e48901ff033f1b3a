#pragma once

#include "input/Input.h"
#include "time/Clock.h"

#include <glm/common.hpp>

// A quick finger, which goes its way however long the frames are: each sees what it has done meanwhile. `makeFrame` makes one
// of this length.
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
