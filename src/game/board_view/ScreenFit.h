#pragma once

#include "level/Level.h"
#include "render/Camera.h"
#include "ui/Canvas.h"

namespace Quorb {

inline constexpr float usualBoardScale = 0.96f;

// How large a cell of the board is on the screen: the usual size on phones, less on screens that are nearly square.
[[nodiscard]] inline float boardScale(const glm::ivec2& screen) {
    constexpr float usual = 16.f / 9;
    constexpr float nearlyUsual = 0.01f;
    const float aspect = static_cast<float>(screen.x) / static_cast<float>(screen.y);
    float adjust = 1;
    if (aspect >= usual) {
        const float part = usual / aspect;
        adjust = aspect - usual <= nearlyUsual ? usualBoardScale : part + (1 - part) * -0.185f;
    }
    return adjust * aspect / usual;
}

// Effects are drawn for the usual cells, and follow the real ones.
[[nodiscard]] inline float effectScale(const glm::ivec2& screen) {
    return boardScale(screen) / usualBoardScale;
}

// Lets the level's camera see so much that the board fills the room between the plaques at its sides. Comes before all
// that is placed in front of the camera.
inline void fitBoard(Camera& camera, const CellGrid& cells, const glm::ivec2& screen) {
    constexpr glm::vec2 taken{660, 96};    // of the canvas: by the plaques, by the tray's rim above and below
    constexpr std::size_t fewestRows = 8;  // smaller boards have no larger cells
    const std::size_t rows = std::max(cells.empty() ? 0 : cells[0].size(), fewestRows);
    const glm::vec2 canvas = glm::vec2(screen) / Canvas::pointsPerUnit(screen);
    const glm::vec2 needed = glm::vec2(cells.size(), rows) * boardScale(screen) / (canvas - taken);
    camera.setOrthographicSize(std::max(needed.x, needed.y) * canvas.y / 2);
}

}  // namespace Quorb
