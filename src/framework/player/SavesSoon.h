#pragma once

#include "time/Tweens.h"

#include <utility>

// Saves a second after the first request, once for all requests until then. A single tap may cause many.
class SavesSoon : public Tracked {
public:
    SavesSoon(Tweens& tweens, std::function<void()> save) : m_tweens(tweens), m_save(std::move(save)) {}

    void operator()() {
        constexpr Seconds together = 1;
        if (std::exchange(m_waits, true)) return;
        m_tweens.call(
            together,
            [this] {
                m_waits = false;
                m_save();
            },
            this);
    }

private:
    Tweens& m_tweens;
    std::function<void()> m_save;
    bool m_waits = false;
};
