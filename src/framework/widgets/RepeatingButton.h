#pragma once

#include "widgets/ClickButton.h"

// A button that clicks again and again while it is held down. It is for numbers that go up or down by one.
class RepeatingButton : public ClickButton {
public:
    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

protected:
    void frame() override;

private:
    std::optional<Seconds> m_nextClick;  // set while the button is held down
};
