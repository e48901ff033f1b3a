#pragma once

#include <array>
#include <span>

// Keeps the sum of all sounds at -1 dB or below. It looks a few milliseconds ahead and lowers the
// volume smoothly before a loud moment, so that nothing is cut off. Softer sound stays as it is.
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
    std::array<float, ahead> m_gains{};  // the volume is their average, so that it never jumps
    double m_sum = ahead;                // the sum of `m_gains`
    std::size_t m_at = 0;
    std::size_t m_holds = 0;  // moments until the gain may grow again
    float m_gain = 1;
};
