#pragma once

#include <glm/vec2.hpp>

namespace Quorb {

// How large a cell of the board is on screens of other shapes than 16 : 9, where it is nearly 1.
[[nodiscard]] inline float boardScale(const glm::ivec2& screen) {
    constexpr float usual = 16.f / 9;
    constexpr float nearlyUsual = 0.01f;
    const float aspect = static_cast<float>(screen.x) / static_cast<float>(screen.y);
    float adjust = 1;
    if (aspect >= usual) {
        const float part = usual / aspect;
        adjust = aspect - usual <= nearlyUsual ? 0.96f : part + (1 - part) * -0.185f;
    }
    return adjust * aspect / usual;
}

}  // namespace Quorb
