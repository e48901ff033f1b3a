#pragma once

#include <algorithm>

// Keeps the player from moving the island's camera while somebody holds it, as every modal popup does.
// `scene.shared<MovingCameraBlocker>()`
class MovingCameraBlocker {
public:
    void Disable() { ++m_refCounter; }
    void Enable() { m_refCounter = std::max(m_refCounter - 1, 0); }
    [[nodiscard]] bool IsEnabled() const { return m_refCounter == 0; }
    void ResetRefCounter() { m_refCounter = 0; }  // when the game starts

private:
    int m_refCounter = 0;
};
