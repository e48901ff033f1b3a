#include "ui/Control.h"

#include "base/Faults.h"
#include "scene/Scene.h"
#include "ui/CanvasGroup.h"
#include "ui/Text.h"

bool Control::interactable() const {
    if (!m_interactable || !active()) return false;
    for (const SceneObject* above = &object(); above; above = above->parent())
        if (const CanvasGroup* group = above->get<CanvasGroup>();
            group && group->active() && !group->interactable)
            return false;
    return true;
}

void Control::pointerDown(const PressEvent& press) {
    if (press.finger != Input::rightButton && interactable()) scene().shared<Presses>().select(&object());
}

bool Control::enter(DrawList& /*list*/) {
    if (!m_offSprite || m_showsOff != interactable()) return true;
    m_showsOff = !m_showsOff;
    if (Image* image = object().get<Image>()) image->setShownInstead(m_showsOff ? m_offSprite : nullptr);
    for (Text* text : object().getAllBelow<Text>())
        text->setShownFlat(m_showsOff ? std::optional(m_offInk) : std::nullopt);
    return true;
}

void callAll(const BoundCalls& calls) {
    const BoundCalls all = calls;  // a copy, since a call may destroy the owner of the list
    for (const BoundCall& call : all) guarded("bound call", nullptr, [&] { call(); });
}
