/*
 * Closes the gap between the shown value and its target by at most Speed times the frame's
 * duration, and shows the value as the object's vertical scale.
 */
#include "board_view/DynamicTargetTween.h"

#include "scene/Scene.h"

#include <algorithm>

void DynamicTargetTween::SetDest(float part) { m_dest = part; }

void DynamicTargetTween::SetValue(float part) {
    m_value = m_dest = part;
    show();
}

void DynamicTargetTween::frame() {
    if (m_value == m_dest) return;
    const auto step = Speed * static_cast<float>(scene().clock().frame());
    // The clamp prevents overshoot: from 0.95 toward 1, a step of 0.1 adds only 0.05.
    m_value += std::clamp(m_dest - m_value, -step, step);
    show();
}

void DynamicTargetTween::show() const {
    const glm::vec3& scale = object().localScale();
    object().setLocalScale({scale.x, m_value, scale.z});
}
