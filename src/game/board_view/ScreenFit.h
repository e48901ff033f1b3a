#pragma once

#include "level/Level.h"
#include "scene/ComponentType.h"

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

// On the level's camera: lets it see so much that the board fills the room between the plaques at its sides, and follows when the
// window changes. Comes before all that is placed in front of the camera.
class BoardFit : public Component {
public:
    void fit(const CellGrid& cells);

protected:
    void frame() override;

private:
    glm::vec2 m_board{0};  // its size
    glm::ivec2 m_screen{0};
};

}  // namespace Quorb
