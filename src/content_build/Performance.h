#pragma once

#include "Tune.h"
#include "data/Bytes.h"

// A tune as people play it: a little early or late, never twice the same, with breath. Its chances
// have fixed seeds, so that it is played alike wherever the content is built.
struct Performance {
    Bytes midi;
    double leadIn = 0;  // seconds: the end of a loop, played before it so that it rings on into the beginning
    double length = 0;  // seconds of one time round
};
Performance perform(const Tune& tune);
