#pragma once

#include <array>
#include <span>

// Keeps the sum of all sounds at -1 dB and below. It hears peaks a few milliseconds before
// the player does and gets softer gently in time, so that nothing is cut off. Softer sound
// passes as it is.
class Limiter {
public:
    Limiter() { m_gains.fill(1); }
    void limit(std::span<float> stereo);

private:
    static constexpr std::size_t ahead = 128;  // moments: 2.7 ms at 48 kHz

    struct Moment {
        float left = 0, right = 0;
    };
    std::array<Moment, ahead> m_waiting{};
    std::array<float, ahead> m_gains{};  // their average is heard, which makes a slope of each step
    double m_sum = ahead;                // of the gains
    std::size_t m_at = 0;
    std::size_t m_holds = 0;  // moments until the gain may grow again
    float m_gain = 1;
};
