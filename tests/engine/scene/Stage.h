#pragma once

#include "scene/Scene.h"

#include <string>
#include <vector>

// A world on a clock that the test turns by hand.
struct Stage {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    Routines routines{clock};
    Scene scene{clock, tweens, routines};

    void frame(Seconds length = 1.0 / 60) {
        clock.nextFrame(length);
        scene.frame();
        scene.endFrame();
    }
};
