/*
 * Passes clicks on to the bound calls, then to OnClick.
 */
#include "ui/Button.h"

void Button::click() {
    if (!interactable()) return;
    // The bound calls may destroy the button; OnClick is then skipped.
    const Ref<Button> self = this;
    callAll(m_bound);
    if (self) OnClick();
}

void Button::pointerClick(const PressEvent& press) {
    if (press.finger != Input::rightButton) click();
}
