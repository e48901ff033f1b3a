#include "render/Mesh.h"

#include <glm/common.hpp>

#include <algorithm>

VertexColour vertexColour(const Colour& colour) {
    const auto part = [](float value) {
        return static_cast<std::uint8_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f);
    };
    return {part(colour.r), part(colour.g), part(colour.b), part(colour.a)};
}

std::span<const std::uint16_t> quadTriangles(std::size_t quads) {
    static std::vector<std::uint16_t> triangles;
    while (triangles.size() < quads * 6)
        for (const std::size_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            triangles.push_back(static_cast<std::uint16_t>(triangles.size() / 6 * 4 + corner));
    return {triangles.data(), quads * 6};
}

void Bounds::include(const glm::vec3& point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

void Bounds::include(const Bounds& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
}

Bounds Bounds::placed(const glm::mat4& place) const {
    if (empty()) return {};
    const glm::vec3 middle = place * glm::vec4(centre(), 1);
    const glm::vec3 half = size() * 0.5f;
    const glm::vec3 reach = glm::abs(glm::vec3(place[0])) * half.x + glm::abs(glm::vec3(place[1])) * half.y +
                            glm::abs(glm::vec3(place[2])) * half.z;
    Bounds result;
    result.min = middle - reach;
    result.max = middle + reach;
    return result;
}

void Mesh::recomputeBounds() {
    m_bounds = {};
    for (const Vertex& vertex : vertices) m_bounds.include(vertex.position);
}
