#pragma once

#include "scene/ComponentType.h"

#include <glm/gtc/quaternion.hpp>

// Turns the sky of stars. Through "_CubeLightRotation" shaders learn from which side of it the light comes.
class StarCubemapRotation : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override { tellShaders(); }
    void frame() override;

private:
    void tellShaders() const;
    glm::quat cubemapRotation{1, 0, 0, 0};
    float rotY = 0;  // degrees
};
