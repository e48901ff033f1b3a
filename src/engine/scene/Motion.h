#pragma once

#include "scene/Scene.h"
#include "time/Tweens.h"

#include <array>
#include <vector>

// How an object moves to its goal.
struct Motion {
    Seconds over = 0;
    Seconds after = 0;
    Ease ease = Ease::linear;
    int loops = 1;  // `forever` for no end
    bool pingPong = false;
    std::function<void()> onStart = {};
    std::function<void()> onEnd = {};
};

// Each of these functions moves an object. A motion begins at the object's place when the delay is over, so
// one may start the way out and the way back together. It ends silently when its object is destroyed. Objects
// outside of the world don't move.
TweenId moveTo(SceneObject& object, const glm::vec3& world, Motion motion);
TweenId moveLocalTo(SceneObject& object, const glm::vec3& local, Motion motion);
// Moves a rectangle relative to its anchors. z is its local z.
TweenId moveAnchoredTo(SceneObject& object, const glm::vec3& anchored, Motion motion);
// Moves from the second point to the third on a smooth curve; the outer points only shape it. All are points
// of the world.
TweenId moveAlong(SceneObject& object, const std::array<glm::vec3, 4>& curve, Motion motion);
// Moves along legs of four points each: start, two that shape the leg, end. All are points of the world.
TweenId moveAlongLegs(SceneObject& object, std::vector<glm::vec3> legs, Motion motion);
TweenId scaleTo(SceneObject& object, const glm::vec3& scale, Motion motion);
// Turns to these angles: the shorter way for angles up to 180 degrees. Larger angles turn as far as they say.
TweenId turnTo(SceneObject& object, const glm::vec3& degrees, Motion motion);
TweenId turnWorldTo(SceneObject& object, const glm::vec3& degrees, Motion motion);
// Resizes a rectangle, which keeps its anchors.
TweenId resizeTo(SceneObject& object, const glm::vec2& size, Motion motion);

// Animates any other value of an object or its components: `read` gives its present value, `write` sets a
// new one.
template <class Value>
TweenId animate(SceneObject& object, Motion motion, Value to, std::function<Value()> read,
    std::function<void(const Value&)> write) {
    if (!object.scene()) return noTween;
    auto step = [to, read = std::move(read), write = std::move(write), from = std::optional<Value>()](
                    float part) mutable {
        if (!from) from = read();
        write(part == 1 ? to : *from + (to - *from) * part);
    };
    return object.scene()->tweens().start({.over = motion.over,
                                              .after = motion.after,
                                              .ease = motion.ease,
                                              .loops = motion.loops,
                                              .pingPong = motion.pingPong,
                                              .onStart = std::move(motion.onStart),
                                              .onUpdate = std::move(step),
                                              .onEnd = std::move(motion.onEnd)},
        &object);
}
