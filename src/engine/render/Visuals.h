#pragma once

#include "render/ShaderValues.h"

#include <glm/vec2.hpp>

#include <string>
#include <vector>

// What a world shows, and what holds for all of it: `scene.shared<Visuals>()`.
class Visuals {
public:
    ShaderValues values;                            // the global ones
    std::vector<std::string> layers = {"Default"};  // of sorting, from the farthest to the nearest
    glm::ivec2 screen{1920, 1080};                  // points of the picture that is drawn

    [[nodiscard]] int layerPlace(std::string_view name) const;  // that of "Default" for an unknown one
    [[nodiscard]] const std::vector<Camera*>& cameras() const { return m_cameras; }  // those that are on

private:
    friend class Camera;
    friend class Painter;
    friend class Renderer;
    std::vector<Renderer*> m_renderers;  // each takes itself off the list when it is switched off
    std::vector<Camera*> m_cameras;
};
