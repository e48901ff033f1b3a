#pragma once

#include "data/NamedEnum.h"

// How a motion gains and loses speed. Templates store the numbers or the names. Only the quadratic kinds have
// "out" before "in".
// clang-format off
#define EASES(value) \
    value(none, 0) value(linear, 1) value(outQuad, 2) value(inQuad, 3) value(inOutQuad, 4) \
    value(inCubic, 5) value(outCubic, 6) value(inOutCubic, 7) \
    value(inQuart, 8) value(outQuart, 9) value(inOutQuart, 10) \
    value(inQuint, 11) value(outQuint, 12) value(inOutQuint, 13) \
    value(inSine, 14) value(outSine, 15) value(inOutSine, 16) \
    value(inExpo, 17) value(outExpo, 18) value(inOutExpo, 19) \
    value(inCirc, 20) value(outCirc, 21) value(inOutCirc, 22) \
    value(inBounce, 23) value(outBounce, 24) value(inOutBounce, 25) \
    value(inBack, 26) value(outBack, 27) value(inOutBack, 28) \
    value(inElastic, 29) value(outElastic, 30) value(inOutElastic, 31) \
    value(spring, 32) value(shake, 33) value(punch, 34) value(once, 35) value(clamp, 36) value(pingPong, 37) \
    value(curve, 38)
// clang-format on
NAMED_ENUM(Ease, int, EASES)

// The part of the way (0..1) that is done after this part of the time (0..1). It begins with exactly 0 and
// ends with exactly 1; only shake and punch come back to 0.
float ease(Ease kind, float part);
