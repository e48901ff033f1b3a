#pragma once

#include "ui/ClickButton.h"

// Held down, it clicks again and again after a while: for numbers that go one up or down.
class RepeatingButton : public ClickButton {
public:
    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

protected:
    void frame() override;

private:
    std::optional<Seconds> m_nextClick;  // set while the button is held down
};
