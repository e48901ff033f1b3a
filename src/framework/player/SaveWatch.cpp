#include "player/SaveWatch.h"

void SaveWatch::ended(bool saved) {
    constexpr Seconds pause = 10;
    constexpr int tooMany = 3, anew = 30;
    if (saved) m_failures = 0;
    if (saved || m_triesAgain) return;
    if (++m_failures % anew == tooMany) OnKeepsFailing();
    const auto again = [this] {
        m_triesAgain = false;
        m_save();
    };
    m_triesAgain = m_clock.callAfter(*this, pause, again) != MonotonicTimer::UNDEFINED_ID;
}
