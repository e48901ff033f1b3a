#include "meta/PaperPuppet.h"

#include "content/CanvasSetup.h"
#include "scene/Scene.h"

#include <cmath>

namespace {
constexpr Seconds turnTime = 0.16;
constexpr float clearly = 0.25f;  // a view stays until another one fits much better
}  // namespace

void PaperPuppet::start() {
    m_viewer = scene().find(MAIN_CAMERA_NAME);
    if (m_viewer) show(wanted(m_viewer->angles().y));
    lateFrame();
}

PaperPuppet::View PaperPuppet::wanted(float viewerYaw) const {
    const float heading = glm::radians(object().angles().y - viewerYaw);
    const float away = std::cos(heading), right = std::sin(heading);
    return {.fromBehind = std::abs(away) > clearly ? away > 0 : m_shown.fromBehind,
        .mirrored = std::abs(right) > clearly ? right < 0 : m_shown.mirrored};
}

void PaperPuppet::show(View view) {
    m_shown = view;
    for (const Ref<SceneObject>& part : front)
        if (part) part->setActive(!view.fromBehind);
    for (const Ref<SceneObject>& part : back)
        if (part) part->setActive(view.fromBehind);
}

void PaperPuppet::lateFrame() {
    if (!m_viewer || !puppet) return;
    const View next = wanted(m_viewer->angles().y);
    const auto step = static_cast<float>(scene().clock().frame() / turnTime * 2);
    m_width = std::clamp(m_width + (next == m_shown ? step : -step), 0.f, 1.f);
    if (m_width == 0) show(next);
    puppet->setRotation(m_viewer->rotation());
    puppet->setLocalScale({m_shown.mirrored ? -m_width : m_width, 1, 1});
}
