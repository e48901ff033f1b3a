/*
 * Builds the triangles of a profile swept along a spline. BuildMesh checks that everything fits,
 * clears the old mesh, lets addRings place a copy of the profile at each step and join neighbours,
 * then closes open ends with addCap. The order matters: addRings counts its rings from vertex 0,
 * and addCap finds its ring by number among the vertices that addRings wrote. Triangulate2D fills
 * a cap by cutting off one corner after another.
 */
#include "render/BezierMesh.h"

#include "base/Log.h"
#include "render/BezierSpline.h"

namespace {

float cross(const glm::vec2& a, const glm::vec2& b) { return a.x * b.y - a.y * b.x; }

// Whether the corner at `v` can be cut off the outline: it points outwards, and no other point lies in
// its triangle.
bool isEar(std::span<const glm::vec2> points, const std::vector<int>& outline, std::size_t u, std::size_t v,
    std::size_t w) {
    const auto at = [&](std::size_t i) { return points[static_cast<std::size_t>(outline[i])]; };
    const glm::vec2 a = at(u), b = at(v), c = at(w);
    // The outline runs counterclockwise, so only a corner that points outwards gives a positive
    // value; inward and straight corners are refused. For (0,0), (1,0), (1,1) the value is 1.
    if (cross(b - a, c - a) < std::numeric_limits<float>::denorm_min()) return false;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        if (i == u || i == v || i == w) continue;
        const glm::vec2 p = at(i);
        // A point on an edge or a corner of the triangle counts as inside, so a position repeated
        // in the outline would block its own ears. addCap leaves such repeats out.
        if (cross(c - b, p - b) >= 0 && cross(b - a, p - a) >= 0 && cross(a - c, p - c) >= 0) return false;
    }
    return true;
}

std::uint16_t index(std::size_t vertex) { return static_cast<std::uint16_t>(vertex); }

}  // namespace

void BezierMesh::SetLoop(bool loop) {
    // Set before the spline is called, since the spline's SetLoop asks its `targetMesh` for this
    // flag.
    m_loop = loop;
    if (loop && spline) spline->SetLoop();
}

void BezierMesh::ClearMesh() {
    auto* renderer = object().get<MeshRenderer>();
    if (!renderer) return;
    renderer->mesh().vertices.clear();
    renderer->mesh().triangles.clear();
    renderer->mesh().recomputeBounds();
}

void BezierMesh::BuildMesh() {
    auto* renderer = object().get<MeshRenderer>();
    if (!object().activeSelf() || !renderer || !spline || !extrudeShape || extrudeShape->segments.empty())
        return;
    if (m_loop) closeEnds = false;
    const int steps = spline->splineSteps * spline->CurveCount();
    const std::size_t ring = extrudeShape->vertices().size(), rings = static_cast<std::size_t>(steps) + 1;
    // Indexes have 16 bits. Each cap adds at most one more ring of vertices, hence the 2: 8 points
    // and 30 steps need 8 * 33 = 264. If there are too many, the old mesh stays.
    if (ring * (rings + 2) > std::numeric_limits<std::uint16_t>::max())
        return logError("{}: {} rings of {} points are too many for one mesh; take fewer 'splineSteps'",
            object().path(), rings, ring);
    ClearMesh();
    Mesh& mesh = renderer->mesh();
    addRings(mesh, steps + 1);
    if (closeEnds) {
        const float side = invertNormal ? -1.f : 1.f;
        addCap(mesh, 0, -spline->GetTangent(0) * side);
        addCap(mesh, steps, spline->GetTangent(1) * side);
    }
    mesh.recomputeBounds();
}

void BezierMesh::addRings(Mesh& mesh, int rings) const {
    const std::vector<ExtrudeShape::Vertex>& profile = extrudeShape->vertices();
    const std::size_t size = profile.size();
    glm::vec3 before(0);
    float length = 0;
    for (int ring = 0; ring < rings; ++ring) {
        const float t = static_cast<float>(ring) / static_cast<float>(rings - 1);
        // GetPoint answers in world space, but the mesh is stored in the space of the spline's
        // object.
        const glm::vec3 middle = spline->object().toLocal(spline->GetPoint(t));
        const glm::quat turn = spline->GetRotation(t);
        const glm::vec3 scale = spline->GetScale(t);
        // The distance covered so far becomes the second texture coordinate, so uneven gaps
        // between rings don't stretch the texture.
        length += ring > 0 ? glm::distance(before, middle) : 0;
        before = middle;
        for (const auto& [at, normal] : profile)
            mesh.vertices.push_back({.position = middle + turn * glm::vec3(at * glm::vec2(scale), 0),
                .normal = turn * glm::vec3(normal, 0),
                .uv = {(at.x - profile[0].at.x) / extrudeShape->Width(), length}});
    }
    for (std::size_t first = 0; first + size < mesh.vertices.size(); first += size)
        for (const auto& [from, to] : extrudeShape->edges()) {
            // With 4 points in a ring, the edge from 0 to 1 in the second ring gives e = 4, a = 5,
            // over = 8, b = 9. The triangles are 4, 8, 9 and 9, 5, 4; inverted, 8, 4, 9 and 9, 4,
            // 5.
            const std::uint16_t e = index(first + static_cast<std::size_t>(from)),
                                a = index(first + static_cast<std::size_t>(to)), over = index(e + size),
                                b = index(a + size);
            const std::array<std::uint16_t, 6> out{e, over, b, b, a, e}, in{over, e, b, b, e, a};
            mesh.triangles.insert(mesh.triangles.end(), invertNormal ? in.begin() : out.begin(),
                invertNormal ? in.end() : out.end());
        }
}

// Closes an end of the mesh with a flat cap. The cap can't share the vertices of the sides, since its normals
// differ. Where two pieces of the profile meet, the sides have two vertices and the cap only one.
void BezierMesh::addCap(Mesh& mesh, int ring, const glm::vec3& normal) const {
    const std::vector<ExtrudeShape::Vertex>& profile = extrudeShape->vertices();
    const std::size_t first = mesh.vertices.size();
    std::vector<glm::vec2> outline;
    for (std::size_t i = 0; i < profile.size(); ++i) {
        // A copy, because push_back below may move the vertices.
        const Vertex from = mesh.vertices[static_cast<std::size_t>(ring) * profile.size() + i];
        const auto same = [&](const Vertex& each) { return each.position == from.position; };
        if (std::any_of(
                mesh.vertices.begin() + static_cast<std::ptrdiff_t>(first), mesh.vertices.end(), same))
            continue;
        outline.emplace_back(from.position);
        mesh.vertices.push_back({.position = from.position,
            .normal = normal,
            .uv = {from.uv.x, (profile[i].at.y - profile[0].at.y) / extrudeShape->Height()}});
    }
    for (const int corner : Triangulate2D(outline, normal.z >= 0))
        mesh.triangles.push_back(index(first + static_cast<std::size_t>(corner)));
}

std::vector<int> BezierMesh::Triangulate2D(std::span<const glm::vec2> points, bool invert) {
    std::vector<int> result, outline(points.size());
    if (points.size() < 3) return result;
    // The sum is twice the signed area, positive for a counterclockwise outline. Other outlines
    // are reversed, as isEar relies on this direction.
    float area = 0;
    for (std::size_t p = points.size() - 1, q = 0; q < points.size(); p = q++)
        area += cross(points[p], points[q]);
    std::iota(outline.begin(), outline.end(), 0);
    if (area <= 0) std::ranges::reverse(outline);

    // Ends the search after two rounds without an ear, which can happen when the outline crosses
    // itself.
    std::size_t cursor = outline.size() - 1, tries = 2 * outline.size();
    while (outline.size() > 2 && tries-- > 0) {
        const auto wrapped = [&](std::size_t i) { return i < outline.size() ? i : 0; };
        const std::size_t u = wrapped(cursor), v = wrapped(u + 1), w = wrapped(v + 1);
        cursor = v;
        if (!isEar(points, outline, u, v, w)) continue;
        // The whole list is reversed at the end, so `invert` gives counterclockwise triangles: the
        // square (0,0), (1,0), (1,1), (0,1) yields 2, 3, 1 and 0, 1, 3.
        const std::array<int, 3> ear{outline[u], outline[invert ? w : v], outline[invert ? v : w]};
        result.insert(result.end(), ear.begin(), ear.end());
        outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(v));
        tries = 2 * outline.size();
    }
    std::ranges::reverse(result);
    return result;
}
