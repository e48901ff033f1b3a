#pragma once

#include "scene/ComponentType.h"

#include <glm/vec2.hpp>

class BezierMesh;

// A piece of a profile: straight lines from point to point, or a chain of curves.
struct Segment2D {
    bool bezier = false;
    int bezierSteps = 10;  // for each curve
    std::vector<glm::vec2> points{{0, 0}, {1, 0}};
    std::vector<glm::vec2> normals{};

    RECORD(Segment2D, bezier, bezierSteps, points)
};

// The profile that a BezierMesh sweeps along its path. Pieces have vertices of their own, so that edges stay
// sharp where they meet.
class ExtrudeShape : public Component {
public:
    struct Vertex {
        glm::vec2 at, normal;
    };
    Ref<BezierMesh> targetMesh;  // knows to which side the profile's normals point
    bool loop = false;           // the last point is joined to the first
    std::vector<Segment2D> segments;

    void CalculateNormals();  // after a change
    [[nodiscard]] const std::vector<Vertex>& vertices() const { return m_vertices; }
    [[nodiscard]] const std::vector<std::array<int, 2>>& edges() const { return m_edges; }
    [[nodiscard]] float Width() const { return m_size.x; }
    [[nodiscard]] float Height() const { return m_size.y; }

    RECORD(ExtrudeShape, targetMesh, loop, segments)

protected:
    void wake() override { CalculateNormals(); }

private:
    [[nodiscard]] glm::vec2 aside(const glm::vec2& along) const;
    void addCurved(const Segment2D& segment);
    void addStraight(Segment2D& segment);

    std::vector<Vertex> m_vertices;           // of one ring
    std::vector<std::array<int, 2>> m_edges;  // pairs of vertices that are joined
    glm::vec2 m_size{0, 0};
};
