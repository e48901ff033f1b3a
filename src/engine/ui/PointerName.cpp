#include "ui/PointerName.h"

#include "scene/Scene.h"
#include "ui/Canvas.h"
#include "ui/Control.h"
#include "ui/Presses.h"

void PointerNames::wake() {
    if (m_box) m_box->setActive(false);
}

void PointerNames::light(bool on) {
    const PointerName* const name = m_under ? m_under->get<PointerName>() : nullptr;
    if (!name || !name->lit) return;
    const auto* control = m_under->get<Control>();
    name->lit->setActive(on && (!control || control->interactable()));
}

void PointerNames::frame() {
    const Input& input = scene().shared<Input>();
    SceneObject* under = Presses::hit(scene(), input.pointer()).object;
    while (under && !under->get<PointerName>()) under = under->parent();
    if (m_under.get() != under || !input.touches().empty()) {
        if (m_under.get() != under) {
            light(false);
            m_under = under;
        }
        m_since = scene().clock().real();
    }
    light(true);
    if (!input.touches().empty() || input.right()) m_pressedAt = input.pointer();
    const PointerName* const name = under ? under->get<PointerName>() : nullptr;
    const bool hasRested = input.pointer() != m_pressedAt && scene().clock().real() - m_since >= rests;
    const bool shows = name && !name->text.empty() && (hasRested || name->atOnce);
    if (!m_box || !m_shown) return;
    if (shows) m_shown->setText(name->text);
    if (shows != m_box->activeSelf()) m_box->setActive(shows);
    if (shows) place();
}

// Puts the box below the pointer, or above it at the lower end of the screen.
void PointerNames::place() {
    constexpr float room = 30, away = 34;
    const Canvas& canvas = *object().getAbove<Canvas>();
    const glm::vec2 size{m_shown->preferredSize().x + room, m_box->size().y};
    const glm::vec2 half = canvas.object().size() / 2.f;
    glm::vec2 at = canvas.screenToLocal(scene().shared<Input>().pointer());
    at.y += at.y - away - size.y / 2 < -half.y ? away : -away;
    at.x = std::clamp(at.x, -half.x + size.x / 2, half.x - size.x / 2);
    m_box->setSize(size);
    m_box->setAnchoredPosition(at);
}
