/*
 * Turns the pieces of a profile into one ring of vertices with normals, and the edges between
 * them. `CalculateNormals` starts afresh each time and sends each piece through `addCurved` or
 * `addStraight`, which append to the same list. Results go stale when `segments`, `loop` or the
 * mesh's `invertNormal` change, until it is called again.
 */
#include "render/ExtrudeShape.h"

#include "render/BezierMesh.h"
#include "render/BezierSpline.h"

namespace {

// Two equal points have no direction; normalizing their difference would divide by zero.
glm::vec2 direction(const glm::vec2& way) {
    return glm::length(way) > 0 ? glm::normalize(way) : glm::vec2(0, 0);
}

}  // namespace

// A quarter turn: along (1, 0) gives (0, 1), or (0, -1) when inverted.
glm::vec2 ExtrudeShape::aside(const glm::vec2& along) const {
    return targetMesh && targetMesh->invertNormal ? glm::vec2(along.y, -along.x)
                                                  : glm::vec2(-along.y, along.x);
}

void ExtrudeShape::CalculateNormals() {
    m_vertices.clear();
    m_edges.clear();
    if (segments.empty()) return;
    // The size is taken from the given points, so for a curve it includes the control points
    // beside it.
    glm::vec2 low = segments[0].points.at(0), high = low;
    for (Segment2D& segment : segments) {
        for (const glm::vec2& point : segment.points) {
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
        // Edges join vertices of the same piece only. Where pieces meet, each has its own vertex
        // and normal.
        const auto first = static_cast<int>(m_vertices.size());
        if (segment.bezier)
            addCurved(segment);
        else
            addStraight(segment);
        for (int i = first; i + 1 < static_cast<int>(m_vertices.size()); ++i) m_edges.push_back({i, i + 1});
    }
    if (loop) m_edges.push_back({static_cast<int>(m_vertices.size()) - 1, 0});
    m_size = high - low;
}

void ExtrudeShape::addCurved(const Segment2D& segment) {
    if (segment.points.size() < 4 || segment.points.size() % 3 != 1)
        throw std::runtime_error(fmt::format(
            "{}: a curved piece has 4, 7, 10 ... points, not {}", object().path(), segment.points.size()));
    std::vector<glm::vec3> points;
    for (const glm::vec2& point : segment.points) points.emplace_back(point, 0);
    // Neighbouring curves share an end, so 7 points are 2 curves. With 10 steps each that makes 20
    // steps and 21 vertices.
    const int steps = std::max(segment.bezierSteps, 1) * static_cast<int>(points.size() / 3);
    for (int i = 0; i <= steps; ++i) {
        const auto [first, t] =
            Bezier::placeAt(points.size(), static_cast<float>(i) / static_cast<float>(steps));
        const auto curve = std::span(points).subspan(first).first<4>();
        m_vertices.push_back(
            {Bezier::GetPoint(curve, t), aside(direction(Bezier::GetFirstDerivative(curve, t)))});
    }
}

// The normal of a point between two lines lies between the normals of both.
void ExtrudeShape::addStraight(Segment2D& segment) {
    const std::vector<glm::vec2>& points = segment.points;
    std::vector<glm::vec2>& normals = segment.normals;
    // A lone point has no line and keeps this normal.
    normals.assign(points.size(), {0, 1});
    for (std::size_t k = 0; k + 1 < points.size(); ++k) {
        const glm::vec2 normal = aside(direction(points[k + 1] - points[k]));
        normals[k + 1] = normal;
        normals[k] = k == 0 ? normal : (normals[k - 1] + normal) * 0.5f;
    }
    for (std::size_t k = 0; k < points.size(); ++k) m_vertices.push_back({points[k], normals[k]});
}
