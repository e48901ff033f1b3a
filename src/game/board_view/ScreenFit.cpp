#include "board_view/ScreenFit.h"

#include "render/Camera.h"
#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

namespace Quorb {

void BoardFit::fit(const CellGrid& cells) {
    constexpr std::size_t fewestRows = 8;  // smaller boards have no larger cells
    const std::size_t rows = std::max(cells.empty() ? 0 : cells[0].size(), fewestRows);
    m_board = glm::vec2(cells.size(), rows) * boardScale(scene().shared<Visuals>().screen);
    frame();
}

void BoardFit::frame() {
    constexpr glm::vec2 taken{660, 96};  // of the canvas: by the plaques, by the tray's rim above and below
    const glm::ivec2 screen = scene().shared<Visuals>().screen;
    if (std::exchange(m_screen, screen) == screen) return;
    const glm::vec2 canvas = glm::vec2(screen) / Canvas::pointsPerUnit(screen);
    const glm::vec2 needed = m_board / (canvas - taken);
    object().get<Camera>()->setOrthographicSize(std::max(needed.x, needed.y) * canvas.y / 2);
}

}  // namespace Quorb
