#pragma once

// How a motion gains and loses speed. Templates store the numbers.
enum class Ease : int {
    none = 0,
    linear = 1,
    outQuad,
    inQuad,
    inOutQuad,  // out before in, unlike all that follow
    inCubic,
    outCubic,
    inOutCubic,
    inQuart,
    outQuart,
    inOutQuart,
    inQuint,
    outQuint,
    inOutQuint,
    inSine,
    outSine,
    inOutSine,
    inExpo,
    outExpo,
    inOutExpo,
    inCirc,
    outCirc,
    inOutCirc,
    inBounce,
    outBounce,
    inOutBounce,
    inBack,
    outBack,
    inOutBack,
    inElastic,
    outElastic,
    inOutElastic,
    spring = 32,
    shake = 33,
    punch = 34,
    once = 35,
    clamp = 36,
    pingPong = 37,
    curve = 38,
};

// Maps the part of the time gone (0..1) to the part of the way gone. Exactly 0 at 0; exactly 1 at 1, but for
// shake and punch, which come back to 0.
float ease(Ease kind, float part);
