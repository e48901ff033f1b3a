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
    // More sorting layers, in front of those above, for popups. Each canvas there, with all that
    // lies on it, covers the canvases that were made before it. Within a canvas orders count,
    // distances don't.
    std::vector<std::string> stacks;
    glm::ivec2 screen{1920, 1080};  // points of the picture that is drawn

    // The place among all that is drawn in one pass: the highest covers the others, and of equal
    // ones the one that was born last.
    [[nodiscard]] std::uint64_t placeOf(
        const Renderer& renderer, const Renderer* onCanvas, float distance) const;
    [[nodiscard]] const std::vector<Camera*>& cameras() const { return m_cameras; }  // those that are on

private:
    friend class Camera;
    friend class Painter;
    friend class Renderer;
    [[nodiscard]] std::size_t layerPlace(std::string_view name) const;  // "Default" for an unknown one
    [[nodiscard]] bool isStack(std::string_view layer) const;

    std::vector<Renderer*> m_renderers;  // each takes itself off the list when it is switched off
    std::vector<Camera*> m_cameras;
};
