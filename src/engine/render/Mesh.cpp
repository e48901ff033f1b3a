#include "render/Mesh.h"

#include <glm/common.hpp>

#include <algorithm>
#include <cmath>

VertexColour vertexColour(const Colour& colour) {
    const auto part = [](float value) {
        return static_cast<std::uint8_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f);
    };
    return {part(colour.r), part(colour.g), part(colour.b), part(colour.a)};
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
    bounds_ = {};
    for (const Vertex& vertex : vertices) bounds_.include(vertex.position);
}
