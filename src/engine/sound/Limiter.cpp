#include "sound/Limiter.h"

#include <algorithm>
#include <cmath>
#include <utility>

void Limiter::limit(std::span<float> stereo) {
    constexpr float ceiling = 0.89f;  // -1 dB
    // The volume rises by this much in each moment: from silence to full volume in a tenth of a second.
    constexpr float recovers = 1.f / 4800;
    constexpr float meanwhile = recovers * ahead;
    for (std::size_t i = 0; i + 1 < stereo.size(); i += 2) {
        const Moment now{stereo[i], stereo[i + 1]};
        const float fits = ceiling / std::max({std::abs(now.left), std::abs(now.right), ceiling});
        if (fits < 1 && fits < m_gain + meanwhile) {
            m_gain = std::min(m_gain, fits);
            m_holds = ahead;
        } else if (m_holds > 0)
            --m_holds;
        else
            m_gain = std::min(m_gain + recovers, 1.f);

        m_sum += static_cast<double>(m_gain) - static_cast<double>(std::exchange(m_gains[m_at], m_gain));
        const Moment heard = std::exchange(m_waiting[m_at], now);
        const auto gain = static_cast<float>(m_sum / ahead);
        // Rounding may leave the sum a little too loud, so it is cut off at the ceiling.
        stereo[i] = std::clamp(heard.left * gain, -ceiling, ceiling);
        stereo[i + 1] = std::clamp(heard.right * gain, -ceiling, ceiling);
        m_at = (m_at + 1) % ahead;
    }
}
