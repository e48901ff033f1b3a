/*
 * Adds to an angle every frame, builds a rotation from it and passes the inverse to the shaders.
 */
#include "meta/StarCubemapRotation.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

#include <cmath>

void StarCubemapRotation::frame() {
    constexpr float degreesPerSecond = 100;
    // Wrapped at 360, so the float keeps its precision however long the sky turns: 359.5 + 1
    // becomes 0.5.
    rotY = std::fmod(rotY + degreesPerSecond * static_cast<float>(scene().clock().frame()), 360.f);
    cubemapRotation = rotationFrom({-rotY, rotY, 0});
    tellShaders();
}

void StarCubemapRotation::tellShaders() const {
    scene().shared<Visuals>().values.set("_CubeLightRotation", glm::mat4_cast(glm::inverse(cubemapRotation)));
}
