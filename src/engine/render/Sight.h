#pragma once

#include <glm/common.hpp>
#include <glm/mat4x4.hpp>

// Finds places of the world on the screen, which reaches from -1 to 1, so that what lies outside isn't
// drawn (culling).
class Sight {
public:
    explicit Sight(const glm::mat4& worldToClip)
        : m_x(worldToClip[0]), m_y(worldToClip[1]), m_z(worldToClip[2]), m_from(worldToClip[3]) {}

    [[nodiscard]] glm::vec2 way(const glm::vec3& inWorld) const {
        return m_x * inWorld.x + m_y * inWorld.y + m_z * inWorld.z;
    }
    // Whether any part of a flat rectangle at this place may be on the screen.
    [[nodiscard]] bool meets(const glm::mat4& place, const glm::vec2& low, const glm::vec2& high) const {
        const glm::vec2 middle = (low + high) * 0.5f, half = glm::abs(high - low) * 0.5f;
        const glm::vec2 right = way(place[0]), up = way(place[1]);
        const glm::vec2 at = way(place[3]) + m_from + right * middle.x + up * middle.y;
        const glm::vec2 beyond = glm::abs(at) - glm::abs(right) * half.x - glm::abs(up) * half.y;
        return beyond.x < 1 && beyond.y < 1;
    }

private:
    glm::vec2 m_x, m_y, m_z, m_from;
};
