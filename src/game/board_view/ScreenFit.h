#pragma once

#include "design/Level.h"
#include "scene/ComponentType.h"

namespace Quorb {

// The scale of the board's cells. It depends on the shape of the screen.
[[nodiscard]] float boardScale(const glm::ivec2& screen);
// The scale of effects. Their templates are made for the size that cells have on a usual phone.
[[nodiscard]] float effectScale(const glm::ivec2& screen);
namespace Utils {
float getAspectRatioDiff(const glm::ivec2& screen);
float CalculateGridItemSizeAdjustValue(const glm::ivec2& screen);  // smaller on long screens
void scaleTransformByAspectRatio(SceneObject& object, const glm::ivec2& screen);
}  // namespace Utils

// Sits on the level's camera and sets how much it shows: the board fills the room between the plaques at
// its sides, also after the window has changed. Add it before anything is placed in front of the camera.
class BoardFit : public Component {
public:
    void fit(const CellGrid& cells);

protected:
    void frame() override;

private:
    glm::vec2 m_board{0};  // the size of the board
    glm::vec2 m_screen{0};
};

}  // namespace Quorb
