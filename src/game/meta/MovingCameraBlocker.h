#pragma once

#include <algorithm>

// The player moves the island's camera only while nobody holds it: every modal popup does.
class MovingCameraBlocker {
public:
    static void Disable() { ++m_refCounter; }
    static void Enable() { m_refCounter = std::max(m_refCounter - 1, 0); }
    [[nodiscard]] static bool IsEnabled() { return m_refCounter == 0; }
    static void ResetRefCounter() { m_refCounter = 0; }  // when the game starts

private:
    static inline int m_refCounter = 0;
};
