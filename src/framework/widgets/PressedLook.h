#pragma once

#include "render/Sprite.h"
#include "scene/ComponentType.h"
#include "ui/Presses.h"

// On a button: another picture while a finger holds it down.
class PressedLook : public Component, public HandlesDown, public HandlesUp {
public:
    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;
    static constexpr auto record() { return fields(field(&PressedLook::m_sprite, "sprite")); }

private:
    Asset<Sprite> m_sprite;
    bool m_shown = false;
};
