#include "input/BoxCollider.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

#include <algorithm>
#include <cmath>

namespace {
struct Colliders {
    std::vector<BoxCollider*> on;  // colliders that are switched on
};
}  // namespace

void BoxCollider::enable() { scene().shared<Colliders>().on.push_back(this); }
void BoxCollider::disable() { std::erase(scene().shared<Colliders>().on, this); }

std::optional<float> BoxCollider::hit(const Camera::Ray& ray) const {
    // The ray is brought into the object's own space, where the sides of the box lie along the axes.
    const glm::vec3 from = object().toLocal(ray.from) - centre;
    const glm::vec3 along = object().toLocal(ray.from + ray.along) - centre - from;
    float enters = 0, leaves = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        const float half = std::abs(size[axis]) / 2;
        if (std::abs(along[axis]) < 1e-9f) {
            if (std::abs(from[axis]) > half) return std::nullopt;
            continue;
        }
        const float a = (-half - from[axis]) / along[axis], b = (half - from[axis]) / along[axis];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

BoxCollider::Met BoxCollider::nearest(
    Scene& scene, const glm::vec2& screen, const std::function<bool(const SceneObject&)>& wanted) {
    const std::vector<BoxCollider*>& all = scene.shared<Colliders>().on;
    if (all.empty()) return {};
    Met met;
    float depth = std::numeric_limits<float>::lowest();
    for (const Camera* camera : scene.shared<Visuals>().cameras()) {
        if (camera->depth() < depth || !camera->reaches(screen)) continue;
        const Camera::Ray ray = camera->screenRay(screen);
        float least = std::numeric_limits<float>::max();
        for (BoxCollider* collider : all) {
            const SceneObject& object = collider->object();
            if (object.destroyed() || !(camera->layers() >> object.layer() & 1u) ||
                (wanted && !wanted(object)))
                continue;
            const std::optional<float> distance = collider->hit(ray);
            if (!distance || *distance >= least) continue;
            least = *distance;
            depth = camera->depth();
            met = {collider, ray.from + ray.along * least};
        }
    }
    return met;
}
