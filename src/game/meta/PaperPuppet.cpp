#include "meta/PaperPuppet.h"

#include "content/AssetKeys.h"
#include "scene/Scene.h"

#include <cmath>

namespace {
constexpr Seconds turnTime = 0.16;
constexpr float clearly = 0.25f;  // a view stays until another one fits much better
}  // namespace

void PaperPuppet::start() {
    viewer_ = scene().find(MAIN_CAMERA_NAME);
    if (viewer_) show(wanted(viewer_->angles().y));
    lateFrame();
}

PaperPuppet::View PaperPuppet::wanted(float viewerYaw) const {
    const float heading = glm::radians(object().angles().y - viewerYaw);
    const float away = std::cos(heading), right = std::sin(heading);
    return {.fromBehind = std::abs(away) > clearly ? away > 0 : shown_.fromBehind,
        .mirrored = std::abs(right) > clearly ? right < 0 : shown_.mirrored};
}

void PaperPuppet::show(View view) {
    shown_ = view;
    for (const Ref<SceneObject>& part : front)
        if (part) part->setActive(!view.fromBehind);
    for (const Ref<SceneObject>& part : back)
        if (part) part->setActive(view.fromBehind);
}

void PaperPuppet::lateFrame() {
    if (!viewer_ || !puppet) return;
    const View next = wanted(viewer_->angles().y);
    const auto step = static_cast<float>(scene().clock().frame() / turnTime * 2);
    width_ = std::clamp(width_ + (next == shown_ ? step : -step), 0.f, 1.f);
    if (width_ == 0) show(next);
    puppet->setRotation(viewer_->rotation());
    puppet->setLocalScale({shown_.mirrored ? -width_ : width_, 1, 1});
}
