#pragma once

#include "input/Presses.h"
#include "scene/ComponentType.h"
#include "ui/Image.h"

// Base of what is pressed on a canvas. One that can't be used still takes the presses on it, and does nothing.
class Control : public Component, public CanvasPart, public HandlesDown, public HandlesUp {
public:
    // Its own switch, and whether the groups above allow it too.
    [[nodiscard]] bool interactableSelf() const { return interactable_; }
    [[nodiscard]] bool interactable() const;
    void setInteractable(bool interactable) { interactable_ = interactable; }

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& /*press*/) override {}

    static constexpr auto record() {
        return fields(
            field(&Control::interactable_, "interactable"), field(&Control::offSprite_, "offSprite"));
    }

protected:
    bool enter(DrawList& list) override;

private:
    bool interactable_ = true;
    Asset<Sprite> offSprite_;  // shown by the object's image while it can't be used
    bool showsOff_ = false;
};

// What content binds to a click or a change.
using BoundCalls = std::vector<BoundCall>;
void callAll(const BoundCalls& calls);
