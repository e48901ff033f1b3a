#pragma once

#include "base/Event.h"
#include "ui/Control.h"

// Reports clicks. Derived classes can also react to the finger going down and up.
class Button : public Control, public HandlesClick {
public:
    Event<> OnClick;

    void click();  // like a click by a finger; does nothing while the button can't be used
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
