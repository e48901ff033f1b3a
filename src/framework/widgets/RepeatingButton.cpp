#include "widgets/RepeatingButton.h"

#include "scene/Scene.h"

void RepeatingButton::pointerDown(const PressEvent& press) {
    constexpr Seconds holds = 1;
    ClickButton::pointerDown(press);
    if (interactable()) m_nextClick = holds;
}

void RepeatingButton::pointerUp(const PressEvent& press) {
    m_nextClick.reset();
    ClickButton::pointerUp(press);
}

void RepeatingButton::frame() {
    constexpr Seconds between = 0.25;
    if (!m_nextClick) return;
    *m_nextClick -= scene().clock().frame();
    if (*m_nextClick > 0) return;
    *m_nextClick += between;
    click();
}
