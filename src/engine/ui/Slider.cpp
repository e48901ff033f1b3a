#include "ui/Slider.h"

#include "scene/Scene.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <cmath>

void Slider::setValue(float value) {
    const float before = m_value;
    setValueQuietly(value);
    if (m_value == before) return;
    const Ref<Slider> self = this;
    callAll(m_bound);
    if (self) OnChange(m_value);
}

void Slider::setValueQuietly(float value) {
    if (m_whole) value = std::round(value);
    m_value = std::clamp(value, m_least, std::max(m_least, m_most));
    show();
}

void Slider::setHandlePart(float part) {
    m_handlePart = std::clamp(part, 0.f, 1.f);
    show();
}

void Slider::show() {
    const float part = m_most > m_least ? (m_value - m_least) / (m_most - m_least) : 0;
    if (m_fill) m_fill->setFillAmount(part);
    if (!m_handle) return;
    Anchors anchors = m_handle->anchors();
    const int axis = m_vertical ? 1 : 0;
    anchors.min[axis] = part * (1 - m_handlePart);
    anchors.max[axis] = anchors.min[axis] + m_handlePart;
    if (anchors != m_handle->anchors()) m_handle->setAnchors(anchors);
}

void Slider::pointerDown(const PressEvent& press) {
    Control::pointerDown(press);
    follow(press);
}

void Slider::dragMoves(const PressEvent& press) { follow(press); }

void Slider::follow(const PressEvent& press) {
    const Canvas* canvas = object().getAbove<Canvas>();
    if (!canvas || press.finger == Input::rightButton || !interactable()) return;
    const SceneObject& way = m_handle && m_handle->parent() ? *m_handle->parent() : object();
    const int axis = m_vertical ? 1 : 0;
    const float length = way.size()[axis] * (1 - m_handlePart);
    if (length <= 0) return;
    const glm::vec2 at = glm::vec2(way.toLocal(canvas->screenToWorld(press.at))) - way.lowerLeft();
    const float part = std::clamp((at[axis] - way.size()[axis] * m_handlePart / 2) / length, 0.f, 1.f);
    setValue(m_least + part * (m_most - m_least));
}
