#include "widgets/WorldToCameraPositon.h"

#include "content/CanvasSetup.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <cmath>

glm::vec2 WorldToCameraPositon::ScreenPosToLocalPointInCanvas(const Canvas& canvas, const glm::vec2& screen) {
    return canvas.screenToLocal(screen);
}

void WorldToCameraPositon::enable() {
    scene().BeforeDrawing.connectOnce(this, &WorldToCameraPositon::follow);
    follow();
}
void WorldToCameraPositon::disable() {
    scene().BeforeDrawing.disconnect(this, &WorldToCameraPositon::follow);
}

void WorldToCameraPositon::follow() {
    const SceneObject* viewer = scene().find(MAIN_CAMERA_NAME);
    const Camera* camera = viewer ? viewer->get<Camera>() : nullptr;
    const Canvas* canvas = object().getAbove<Canvas>();
    if (!camera || !canvas) return;
    const glm::vec2 place =
        ScreenPosToLocalPointInCanvas(*canvas, glm::vec2(camera->worldToScreen(WorldPosTarget)));
    glm::vec2 farthest = glm::max(canvas->object().size() / 2.f - room, glm::vec2(0));
    if (std::abs(place.x) > farthest.x - corners.x) farthest.y = std::max(farthest.y - corners.y, 0.f);
    const glm::vec2 whole = glm::clamp(place, -farthest, farthest), beyond = place - whole;
    const glm::vec2 leaves =
        alwaysSeen ? glm::vec2(0) : glm::max(glm::abs(beyond) - room * 2.f, glm::vec2(0));
    const float makesRoom = std::copysign(std::clamp(beyond.y, 0.f, std::abs(aside)), aside);
    const float across = std::clamp(whole.x + makesRoom, -farthest.x, farthest.x);
    object().setAnchoredPosition(glm::vec2(across, whole.y) + glm::sign(beyond) * leaves);
}
