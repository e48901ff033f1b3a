#pragma once

#include "input/Presses.h"
#include "scene/ComponentType.h"
#include "ui/Image.h"

// Base of what is pressed on a canvas. One that can't be used still takes the presses on it, and does nothing.
class Control : public Component, public CanvasPart, public HandlesDown, public HandlesUp {
public:
    // Its own switch, and whether the groups above allow it too.
    [[nodiscard]] bool interactableSelf() const { return m_interactable; }
    [[nodiscard]] bool interactable() const;
    void setInteractable(bool interactable) { m_interactable = interactable; }

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& /*press*/) override {}

    static constexpr auto record() {
        return fields(
            field(&Control::m_interactable, "interactable"), field(&Control::m_offSprite, "offSprite"));
    }

protected:
    bool enter(DrawList& list) override;

private:
    bool m_interactable = true;
    Asset<Sprite> m_offSprite;  // shown by the object's image while it can't be used
    bool m_showsOff = false;
};

// What content binds to a click or a change.
using BoundCalls = std::vector<BoundCall>;
void callAll(const BoundCalls& calls);
