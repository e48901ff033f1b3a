#pragma once

#include "data/Bytes.h"
#include "sounds/Tune.h"

// A tune as people play it: a little early or late, with breaths, and with small changes each time. The
// random numbers have fixed seeds, so every build makes the same performance.
struct Performance {
    Bytes midi;
    // Length of the music before a loop, in seconds. This music is the end of the loop itself, so that the
    // last notes still sound when the loop begins.
    double leadIn = 0;
    double length = 0;  // seconds of one repetition of a loop, or of the whole tune
};
Performance perform(const Tune& tune);
