#pragma once

#include "render/ShaderValues.h"

#include <glm/vec2.hpp>

#include <string>
#include <vector>

// The cameras and renderers of a world, and settings for all of them: `scene.shared<Visuals>()`.
class Visuals {
public:
    ShaderValues values;                            // the global table: see ShaderValues
    std::vector<std::string> layers = {"Default"};  // sorting layers, from the farthest to the nearest
    // More sorting layers, in front of those above, for popups. Each canvas there, with all that lies on it,
    // covers the canvases that were made before it. Within such a canvas only the order counts, not
    // the distance.
    std::vector<std::string> stacks;
    glm::ivec2 screen{1920, 1080};  // size of the picture in points

    // A number that decides what covers what: renderers with a higher one cover the others. Of equal ones,
    // the renderer that was made last is on top.
    [[nodiscard]] std::uint64_t placeOf(
        const Renderer& renderer, const Renderer* onCanvas, float distance) const;
    [[nodiscard]] const std::vector<Camera*>& cameras() const { return m_cameras; }  // those that are on

private:
    friend class Camera;
    friend class Painter;
    friend class Renderer;
    [[nodiscard]] std::size_t layerPlace(std::string_view name) const;  // "Default" for an unknown one
    [[nodiscard]] bool isStack(std::string_view layer) const;

    std::vector<Renderer*> m_renderers;  // those that are switched on
    std::vector<Camera*> m_cameras;
};
