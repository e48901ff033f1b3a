#include "meta/Positioning.h"

#include "content/CanvasSetup.h"
#include "input/Input.h"
#include "meta/IslandNavigation.h"
#include "meta/MetaCharacterController.h"
#include "render/Camera.h"
#include "scene/Scene.h"

#include <glm/trigonometric.hpp>

void PropPositioning::frame() {
    const auto& input = scene().shared<Input>();
    const SceneObject* viewer = scene().find(MAIN_CAMERA_NAME);
    const auto* island = object().getAbove<IslandNavigation>();
    if (input.isHeld(Key('a')) && viewer && island) {
        constexpr float reach = 1000;
        const glm::vec3 place = viewer->need<Camera>().screenRay(input.pointer()).onGround(-h);
        if (const std::optional<glm::vec3> ground = island->mesh.nearest(place, reach)) {
            put(*ground);
            h = -ground->y;
        }
    }
    if (!input.isHeld(Key('q'))) return m_turnedAt.reset();
    constexpr float radiansPerPoint = 0.01f;
    const float now = input.pointer().x, by = radiansPerPoint * (m_turnedAt.value_or(now) - now);
    object().setAngles(object().angles() + glm::vec3(0, glm::degrees(by), 0));
    m_turnedAt = now;
}

void CharacterPositioning::put(const glm::vec3& place) {
    if (auto* who = object().get<MetaCharacterController>()) who->WarpAgent(place);
}
