#pragma once

#include "render/Camera.h"

// A box around an object that takes presses. Without depth it is a flat area.
class BoxCollider : public Component {
public:
    glm::vec3 size{1, 1, 1};
    glm::vec3 centre{0, 0, 0};

    // The distance at which the ray meets the box; none when it misses.
    [[nodiscard]] std::optional<float> hit(const Camera::Ray& ray) const;

    struct Met {
        BoxCollider* collider = nullptr;
        glm::vec3 world{0, 0, 0};
    };
    // The nearest collider under a point of the screen, as the camera that draws last
    // shows it. `wanted` may refuse objects.
    static Met nearest(Scene& scene, const glm::vec2& screen, bool (*wanted)(const SceneObject&) = nullptr);

    RECORD(BoxCollider, size, centre)

protected:
    void enable() override;
    void disable() override;
};
