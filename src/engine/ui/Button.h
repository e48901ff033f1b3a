#pragma once

#include "base/Event.h"
#include "ui/Control.h"

// Reports each click. A class that derives from it also hears of the finger coming down and going
// up, before the click.
class Button : public Control, public HandlesClick {
public:
    Event<> OnClick;

    void click();  // as a finger would; nothing when it can't be used
    void pointerClick(const PressEvent& press) override;
    [[nodiscard]] bool takesClicks() const override { return interactable(); }
    [[nodiscard]] bool leadsOn() const override { return m_leadsOn; }

    static constexpr auto record() {
        return fields(
            fieldsOf<Control>(), field(&Button::m_bound, "onClick"), field(&Button::m_leadsOn, "leadsOn"));
    }
    static constexpr auto methods() { return std::tuple{method("Click", &Button::click)}; }

private:
    BoundCalls m_bound;
    bool m_leadsOn = false;
};
