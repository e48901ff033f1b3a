#pragma once

#include <utility>

// A window that is hidden while a button is down isn't told when the button is released. SDL then still takes
// the button for pressed, and doesn't report the next press. This class finds that press by looking at the
// button itself.
class SwallowedPress {
public:
    // Asked once a frame: whether an unreported press begins now. `missing`: SDL takes the button for
    // pressed, but the program knows of no press. `down`: the button is really pressed.
    [[nodiscard]] bool begins(bool missing, bool down) {
        if (!missing) return m_wasUp = false;
        if (down) return std::exchange(m_wasUp, false);
        m_wasUp = true;
        return false;
    }
    // Asked when the button was released: whether its press has begun and ended since the last frame.
    [[nodiscard]] bool wasShort() { return std::exchange(m_wasUp, false); }

private:
    bool m_wasUp = false;  // the button was seen released, so the next press is a new one
};
