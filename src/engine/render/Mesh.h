#pragma once

#include "scene/Values.h"

#include <glm/mat4x4.hpp>

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

// A colour in four bytes, not multiplied by alpha. Some shaders read it as four flags instead.
struct VertexColour {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(const VertexColour&, const VertexColour&) = default;
};
VertexColour vertexColour(const Colour& colour);

// A corner of a triangle. Everything is drawn with vertices of this one form.
struct Vertex {
    glm::vec3 position{0, 0, 0};
    glm::vec3 normal{0, 0, 0};
    glm::vec2 uv{0, 0};
    glm::vec2 uv2{0, 0};
    VertexColour colour;
};

// The triangles of `quads` rectangles with four vertices each: lower left, upper left, upper right, lower
// right. At most 16384 rectangles, since vertices are counted in 16 bits.
std::span<const std::uint16_t> quadTriangles(std::size_t quads);

// A box along the axes of the world. Begins as an empty one.
struct Bounds {
    glm::vec3 min = glm::vec3(std::numeric_limits<float>::max());
    glm::vec3 max = glm::vec3(std::numeric_limits<float>::lowest());
    [[nodiscard]] bool empty() const { return min.x > max.x; }
    [[nodiscard]] glm::vec3 centre() const { return (min + max) * 0.5f; }
    [[nodiscard]] glm::vec3 size() const { return empty() ? glm::vec3(0) : max - min; }
    void include(const glm::vec3& point);
    void include(const Bounds& other);
    [[nodiscard]] Bounds placed(const glm::mat4& place) const;  // the box around the turned box
};

// Triangles made by the program itself. Both sides are drawn.
class Mesh {
public:
    std::vector<Vertex> vertices;
    std::vector<std::uint16_t> triangles;  // three numbers of `vertices` for each triangle

    [[nodiscard]] const Bounds& bounds() const { return m_bounds; }
    void recomputeBounds();  // after the vertices have changed

private:
    Bounds m_bounds;
};
