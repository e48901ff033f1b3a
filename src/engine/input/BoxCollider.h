#pragma once

#include "render/Camera.h"

#include <functional>

// A box around an object that takes presses. Without depth it is a flat area.
class BoxCollider : public Component {
public:
    glm::vec3 size{1, 1, 1};
    glm::vec3 centre{0, 0, 0};

    // How far along the ray the box is met; none when it isn't.
    [[nodiscard]] std::optional<float> hit(const Camera::Ray& ray) const;

    struct Met {
        BoxCollider* collider = nullptr;
        glm::vec3 world{0, 0, 0};
    };
    // The nearest collider under a point of the screen, seen by the camera that draws last; `wanted` may
    // refuse some.
    static Met nearest(
        Scene& scene, const glm::vec2& screen, const std::function<bool(const SceneObject&)>& wanted = {});

    RECORD(BoxCollider, size, centre)

protected:
    void enable() override;
    void disable() override;
};
