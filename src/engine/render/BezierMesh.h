#pragma once

#include "render/ExtrudeShape.h"
#include "render/MeshRenderer.h"

class BezierSpline;

// Sweeps a profile along a path, as for garlands and ropes. The mesh is built once, when its object
// begins, and shown by the MeshRenderer beside it.
class BezierMesh : public Component {
public:
    Ref<BezierSpline> spline;
    Ref<ExtrudeShape> extrudeShape;
    bool invertNormal = false;
    bool closeEnds = true;  // with flat caps, unless the path is closed

    [[nodiscard]] bool Loop() const { return m_loop; }
    void SetLoop(bool loop);  // joins the path's end to its start
    void BuildMesh();
    void ClearMesh();

    // The corners of triangles that fill an outline. If the outline crosses itself, a part may stay empty.
    [[nodiscard]] static std::vector<int> Triangulate2D(std::span<const glm::vec2> points, bool invert);

    static constexpr auto record() {
        using M = BezierMesh;
        return fields(field(&M::spline, "spline"), field(&M::extrudeShape, "extrudeShape"),
            field(&M::invertNormal, "invertNormal"), field(&M::closeEnds, "closeEnds"),
            field(&M::m_loop, "loop"));
    }

protected:
    void start() override { BuildMesh(); }

private:
    void addRings(Mesh& mesh, int rings) const;
    void addCap(Mesh& mesh, int ring, const glm::vec3& normal) const;
    bool m_loop = false;
};
