#pragma once

#include <utility>

// A window that is hidden while a button is down isn't told when that is let go. SDL still holds it for down afterwards, and
// keeps the next press to itself: it is found by looking at the button.
class SwallowedPress {
public:
    // Once a frame: whether it begins now. `missing` while SDL holds the button for down and nobody presses here.
    [[nodiscard]] bool begins(bool missing, bool down) {
        if (!missing) return m_wasUp = false;
        if (down) return std::exchange(m_wasUp, false);
        m_wasUp = true;
        return false;
    }
    // The button came up: whether it went down since the last look.
    [[nodiscard]] bool wasShort() { return std::exchange(m_wasUp, false); }

private:
    bool m_wasUp = false;  // else it may be held since before the window was hidden
};
