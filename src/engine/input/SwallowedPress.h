#pragma once

#include <utility>

// A window that is hidden while a button is down isn't told when the button is let go. SDL then
// still takes it for pressed, and keeps the next press to itself. That press is found by looking at
// the button.
class SwallowedPress {
public:
    // Asked once a frame: whether the swallowed press begins now. `missing` while SDL takes the
    // button for pressed and nobody presses here; `down` while the button is really pressed.
    [[nodiscard]] bool begins(bool missing, bool down) {
        if (!missing) return m_wasUp = false;
        if (down) return std::exchange(m_wasUp, false);
        m_wasUp = true;
        return false;
    }
    // Asked when the button came up: whether it went down since the last look.
    [[nodiscard]] bool wasShort() { return std::exchange(m_wasUp, false); }

private:
    bool m_wasUp = false;  // false: it may be held since before the window was hidden
};
