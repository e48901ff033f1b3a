#pragma once

#include "scene/ComponentType.h"
#include "ui/Image.h"
#include "ui/Presses.h"

// Base of what is pressed on a canvas. A control that can't be used still takes the presses on it, and
// does nothing.
class Control : public Component, public CanvasPart, public HandlesDown, public HandlesUp {
public:
    [[nodiscard]] bool interactable() const;  // false when it or a group above it is switched off
    void setInteractable(bool interactable) { m_interactable = interactable; }

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& /*press*/) override {}

    static constexpr auto record() {
        return fields(field(&Control::m_interactable, "interactable"),
            field(&Control::m_offSprite, "offSprite"), field(&Control::m_offInk, "offInk"));
    }

protected:
    bool enter(DrawList& list) override;

private:
    bool m_interactable = true;
    // Shown while the control can't be used: the picture of the object's image, and the plain colour of the
    // texts on it.
    Asset<Sprite> m_offSprite;
    Colour m_offInk;
    bool m_showsOff = false;
};

// The calls that templates list for a click or a change.
using BoundCalls = std::vector<BoundCall>;
void callAll(const BoundCalls& calls);
