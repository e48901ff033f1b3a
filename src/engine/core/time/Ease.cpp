#include "time/Ease.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float bounceOut(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    const auto bounce = [t](float middle, float height) {
        return n * (t - middle / d) * (t - middle / d) + height;
    };
    if (t < 2 / d) return bounce(1.5f, 0.75f);
    return t < 2.5f / d ? bounce(2.25f, 0.9375f) : bounce(2.625f, 0.984375f);
}

// The "in" form of each family; "out" and "in-out" follow from it by symmetry.
float in(Ease kind, float t) {
    switch (kind) {
    case Ease::inQuad: return t * t;
    case Ease::inCubic: return t * t * t;
    case Ease::inQuart: return t * t * t * t;
    case Ease::inQuint: return t * t * t * t * t;
    case Ease::inSine: return 1 - std::cos(t * pi / 2);
    case Ease::inExpo: return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
    case Ease::inCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::inBounce: return 1 - bounceOut(1 - t);
    case Ease::inBack: return t * t * (2.70158f * t - 1.70158f);
    case Ease::inElastic:
        return t <= 0 ? 0 : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
    default: return t;
    }
}

float out(Ease kind, float t) { return 1 - in(kind, 1 - t); }
float inOut(Ease kind, float t) { return t < 0.5f ? in(kind, 2 * t) / 2 : 1 - in(kind, 2 - 2 * t) / 2; }

float wave(float t, float swings) { return std::sin(t * swings * 2 * pi) * (1 - t) * (1 - t); }

}  // namespace

float ease(Ease kind, float t) {
    if (kind == Ease::shake || kind == Ease::punch) {
        if (t <= 0 || t >= 1) return 0;
        return kind == Ease::shake ? wave(t, 4) : wave(t, 2);
    }
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    switch (kind) {
    case Ease::outQuad: return out(Ease::inQuad, t);
    case Ease::inQuad: return in(Ease::inQuad, t);
    case Ease::inOutQuad: return inOut(Ease::inQuad, t);
    case Ease::spring:
        return t + std::sin(t * pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) * (1 - t / 6);
    default: break;
    }
    if (kind < Ease::inCubic || kind > Ease::inOutElastic) return t;
    // All further kinds stand in groups of three: in, out, in-out.
    const int place = static_cast<int>(kind) - static_cast<int>(Ease::inCubic);
    const Ease family = static_cast<Ease>(static_cast<int>(kind) - place % 3);
    if (place % 3 == 0) return in(family, t);
    return place % 3 == 1 ? out(family, t) : inOut(family, t);
}
