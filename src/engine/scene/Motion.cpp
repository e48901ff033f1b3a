/*
 * Turns movements of scene objects into tweens. Most functions pair a getter with a setter and
 * hand both to `animate`, which reads the starting value at the first step and then writes mixed
 * values. Curves instead animate a plain number from 0 to 1, and `follow` turns it into a place in
 * the world.
 */
#include "scene/Motion.h"

#include <cmath>

namespace {

TweenId moveVector(SceneObject& object, Motion motion, const glm::vec3& to, glm::vec3 (Placed::*read)() const,
    void (Placed::*write)(const glm::vec3&)) {
    Placed& placed = object;
    return animate<glm::vec3>(
        object, std::move(motion), to, [&placed, read] { return (placed.*read)(); },
        [&placed, write](const glm::vec3& value) { (placed.*write)(value); });
}

// Moves the object along `way`, which gives its place for each part (0 .. 1) of the motion.
TweenId follow(SceneObject& object, Motion motion, std::function<glm::vec3(float)> way) {
    // The start is a fixed 0, so the object's own place is never read: it jumps to the beginning
    // of the way at the first step.
    return animate<float>(
        object, std::move(motion), 1.f, [] { return 0.f; },
        [&object, way = std::move(way)](float part) { object.setPosition(way(part)); });
}

// The same angle as `from`, plus or minus whole turns, so that the way to `to` turns in the right direction.
float beginOfTurn(float from, float to) {
    // Takes the shorter way: from 350 to 10 the remainder of -340 is 20, so the turn begins at -10
    // and covers 20 degrees.
    if (std::abs(to) <= 180) return to - std::remainder(to - from, 360.f);
    constexpr float rounding = 0.01f;  // an angle of 0 may be a little less when it is read back
    // Brings the angle to about 0 .. 360. From 90 to 720 the turn begins at 90 and covers 630
    // degrees; from 90 to -360 it begins at -270. Without `rounding`, -0.005 would become 359.995,
    // and a full turn to 360 would hardly move.
    const float upwards = from - 360 * std::floor((from + rounding) / 360);
    return to > 0 || upwards < rounding ? upwards : upwards - 360;
}

TweenId turn(SceneObject& object, Motion motion, const glm::vec3& to, glm::vec3 (Placed::*read)() const,
    void (Placed::*write)(const glm::vec3&)) {
    Placed& placed = object;
    return animate<glm::vec3>(
        object, std::move(motion), to,
        [&placed, read, to] {
            // Each axis picks its own beginning, and the three angles are then mixed separately.
            const glm::vec3 now = (placed.*read)();
            return glm::vec3(beginOfTurn(now.x, to.x), beginOfTurn(now.y, to.y), beginOfTurn(now.z, to.z));
        },
        [&placed, write](const glm::vec3& value) { (placed.*write)(value); });
}

}  // namespace

// The functions hold a plain reference to the object, since a tween ends with its owner.
TweenId moveTo(SceneObject& object, const glm::vec3& world, Motion motion) {
    // Each step sets a place in the world, so the goal stays fixed even if the parent moves
    // meanwhile.
    return moveVector(object, std::move(motion), world, &SceneObject::position, &SceneObject::setPosition);
}
TweenId moveLocalTo(SceneObject& object, const glm::vec3& local, Motion motion) {
    return moveVector(
        object, std::move(motion), local, &SceneObject::localPosition, &SceneObject::setLocalPosition);
}
TweenId scaleTo(SceneObject& object, const glm::vec3& scale, Motion motion) {
    return moveVector(
        object, std::move(motion), scale, &SceneObject::localScale, &SceneObject::setLocalScale);
}
TweenId turnTo(SceneObject& object, const glm::vec3& degrees, Motion motion) {
    return turn(object, std::move(motion), degrees, &SceneObject::localAngles, &SceneObject::setLocalAngles);
}
TweenId turnWorldTo(SceneObject& object, const glm::vec3& degrees, Motion motion) {
    return turn(object, std::move(motion), degrees, &SceneObject::angles, &SceneObject::setAngles);
}

TweenId moveAnchoredTo(SceneObject& object, const glm::vec3& anchored, Motion motion) {
    return animate<glm::vec3>(
        object, std::move(motion), anchored,
        [&object] { return glm::vec3(object.anchoredPosition(), object.localPosition().z); },
        [&object](const glm::vec3& at) {
            // This order matters: for a rectangle `setLocalPosition` also overwrites the anchored
            // position, so here it only serves to set z, and the next call puts x and y right.
            object.setLocalPosition({0, 0, at.z});
            object.setAnchoredPosition(at);
        });
}

TweenId resizeTo(SceneObject& object, const glm::vec2& size, Motion motion) {
    return animate<glm::vec2>(
        object, std::move(motion), size, [&object] { return object.size(); },
        [&object](const glm::vec2& now) { object.setSize(now); });
}

TweenId moveAlong(SceneObject& object, const std::array<glm::vec3, 4>& curve, Motion motion) {
    return follow(object, std::move(motion), [curve](float t) {
        const auto& [a, b, c, d] = curve;
        // A Catmull-Rom curve: t = 0 gives b and t = 1 gives c, while a and d only set the
        // direction there.
        return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                          (3.f * b - a - 3.f * c + d) * t * t * t);
    });
}

TweenId moveAlongLegs(SceneObject& object, std::vector<glm::vec3> legs, Motion motion) {
    // Points left over after the last full four are ignored: 9 points make 2 legs.
    const std::size_t count = legs.size() / 4;
    if (count == 0) return noTween;
    return follow(object, std::move(motion), [legs = std::move(legs), count](float part) {
        const float along = part * static_cast<float>(count);
        // With 2 legs, part 0.75 gives 1.5: leg 1 at t = 0.5. Part 1 gives 2, which `min` keeps on
        // leg 1 at t = 1. The `max` comes before the cast, since a negative float has no defined
        // unsigned value.
        const auto leg = std::min(static_cast<std::size_t>(std::max(along, 0.f)), count - 1);
        const float t = along - static_cast<float>(leg), u = 1 - t;
        const glm::vec3* p = &legs[leg * 4];
        // A cubic Bézier curve. Each leg gets an equal share of the motion, whatever its length,
        // so longer legs are passed faster.
        return u * u * u * p[0] + 3 * u * u * t * p[1] + 3 * u * t * t * p[2] + t * t * t * p[3];
    });
}
