#include "board_view/ScreenFit.h"

#include "render/Camera.h"
#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

namespace Quorb {

namespace {

constexpr float usualAspect = 16.f / 9, usualAdjustValue = 0.96f;

}  // namespace

float Utils::getAspectRatioDiff(const glm::ivec2& screen) {
    return static_cast<float>(screen.x) / static_cast<float>(screen.y) / usualAspect;
}

float Utils::CalculateGridItemSizeAdjustValue(const glm::ivec2& screen) {
    constexpr float nearlyUsual = 0.01f / usualAspect;
    const float longer = getAspectRatioDiff(screen), part = 1 / longer;
    return longer < 1 ? 1 : longer - 1 <= nearlyUsual ? usualAdjustValue : part + (1 - part) * -0.185f;
}

float boardScale(const glm::ivec2& screen) {
    return Utils::CalculateGridItemSizeAdjustValue(screen) * Utils::getAspectRatioDiff(screen);
}
float effectScale(const glm::ivec2& screen) { return boardScale(screen) / usualAdjustValue; }

void Utils::scaleTransformByAspectRatio(SceneObject& object, const glm::ivec2& screen) {
    object.setLocalScale(object.localScale() * glm::vec3(glm::vec2(boardScale(screen)), 1));
}

void BoardFit::fit(const CellGrid& cells) {
    constexpr std::size_t fewestRows = 8;  // a board with fewer rows is shown as if it had this many
    const std::size_t rows = std::max(cells.empty() ? 0 : cells[0].size(), fewestRows);
    m_board = glm::vec2(cells.size(), rows) * boardScale(scene().shared<Visuals>().screen);
    frame();
}

void BoardFit::frame() {
    // The room of the canvas that the plaques take at the sides, and the tray's rim above and below.
    constexpr glm::vec2 taken{660, 96};
    Camera& camera = object().need<Camera>();
    const glm::vec2 screen = camera.size();
    if (std::exchange(m_screen, screen) == screen) return;
    const glm::vec2 canvas = screen / Canvas::pointsPerUnit(screen);
    const glm::vec2 needed = m_board / (canvas - taken);
    camera.setOrthographicSize(std::max(needed.x, needed.y) * canvas.y / 2);
}

}  // namespace Quorb
