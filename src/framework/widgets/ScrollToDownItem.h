#pragma once

#include "scene/ComponentType.h"

#include <functional>

#include <glm/vec2.hpp>

// On the scroll view of a chat: shows its newest line, at the end, and lifts it above the keyboard.
class ScrollToDownItem : public Component {
public:
    std::function<bool()> ready;  // whether the lines are there yet; unset: they are
    void ScrollDownRequired() { m_scrollDownRequired = true; }
    void PositionAboveKeyboard();
    void ResetToOriginalPosition();

protected:
    void wake() override;
    void frame() override;

private:
    bool m_scrollDownRequired = true;
    glm::vec2 m_originalAnchoredPosition{0, 0};
};
