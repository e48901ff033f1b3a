#include "widgets/PressedLook.h"

#include "ui/Control.h"

void PressedLook::pointerDown(const PressEvent& /*press*/) {
    const auto* control = object().get<Control>();
    Image* image = object().get<Image>();
    if (!image || (control && !control->interactable())) return;
    image->setShownInstead(m_sprite);
    m_shown = true;
}

void PressedLook::pointerUp(const PressEvent& /*press*/) {
    if (Image* image = object().get<Image>(); image && std::exchange(m_shown, false))
        image->setShownInstead({});
}
