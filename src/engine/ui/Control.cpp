#include "ui/Control.h"

#include "base/Faults.h"
#include "scene/Scene.h"
#include "ui/CanvasGroup.h"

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
    if (!m_offSprite) return true;
    const bool off = !interactable();
    if (off != m_showsOff)
        if (Image* image = object().get<Image>()) image->setShownInstead(off ? m_offSprite : nullptr);
    m_showsOff = off;
    return true;
}

void callAll(const BoundCalls& calls) {
    const BoundCalls all = calls;  // one of them may destroy whose they are
    for (const BoundCall& call : all) guarded("bound call", nullptr, [&] { call(); });
}
