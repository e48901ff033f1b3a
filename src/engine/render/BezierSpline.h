#pragma once

#include "data/NamedEnum.h"
#include "scene/ComponentType.h"
#include "scene/SceneObject.h"

class BezierMesh;

// The cubic curve from the first of four points to the last. The two points between pull it
// towards themselves.
namespace Bezier {
glm::vec3 GetPoint(std::span<const glm::vec3, 4> points, float t);
glm::vec3 GetFirstDerivative(std::span<const glm::vec3, 4> points, float t);

// A place in a chain of curves that share their ends: a curve, and how far along this curve the place is.
struct Place {
    std::size_t first;  // number of the curve's first point
    float t;
};
Place placeAt(std::size_t points, float t);
}  // namespace Bezier

// How the two handles of a joint depend on each other. Aligned: they lie on one line with the joint.
// Mirrored: they also have the same distance from it. Free: they lie anywhere.
#define BEZIER_CONTROL_POINT_MODES(value) value(Aligned, 0) value(Mirrored, 1) value(Free, 2)
NAMED_ENUM(BezierControlPointMode, int, BEZIER_CONTROL_POINT_MODES)

// How AlignRotations(index) turns the points of a path. Up: all points look along the path and stand upright.
// Backward: rotations change evenly from the first point to `index`. Forward: they change evenly from `index`
// to the last point. Bidirectional: both.
#define ROTATION_ALIGNMENT_TYPES(value)                                                                      \
    value(None, 0) value(Up, 1) value(Bidirectional, 2) value(Forward, 3) value(Backward, 4)
NAMED_ENUM(RotationAlignmentType, int, ROTATION_ALIGNMENT_TYPES)

// A path in the world: a chain of curves, with a rotation and a scale at each of its points. The path runs
// through every third point, a joint; the points between are handles. `t` goes from 0 at its start to 1 at
// its end.
class BezierSpline : public Component {
public:
    int splineSteps = 30;  // rings of the mesh for each curve
    RotationAlignmentType rotationAlignmentType = RotationAlignmentType::Up;
    Ref<BezierMesh> targetMesh;  // knows whether the path is closed

    [[nodiscard]] glm::vec3 GetPoint(float t) const;
    [[nodiscard]] glm::quat GetRotation(float t) const;
    [[nodiscard]] glm::vec3 GetScale(float t) const;
    [[nodiscard]] glm::vec3 GetTangent(float t) const { return GetRotation(t) * glm::vec3(0, 0, 1); }
    [[nodiscard]] glm::vec3 GetNormal(float t) const { return GetRotation(t) * glm::vec3(0, 1, 0); }
    [[nodiscard]] glm::vec3 GetBinormal(float t) const { return GetRotation(t) * glm::vec3(1, 0, 0); }

    [[nodiscard]] int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    [[nodiscard]] int ControlPointCount() const { return static_cast<int>(m_points.size()); }
    [[nodiscard]] glm::vec3 GetControlPoint(int index) const { return m_points[at(index)]; }
    [[nodiscard]] glm::vec3 GetRotation(int index) const { return m_rotations[at(index)]; }
    [[nodiscard]] glm::vec3 GetScale(int index) const { return m_scales[at(index)]; }

    // Moving a joint also moves its handles. Moving a handle also moves the other handle of its joint.
    void SetControlPoint(int index, const glm::vec3& point);
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void SetControlPointRotation(int index, const glm::vec3& angles);
    void SetControlPointScale(int index, const glm::vec3& scale);
    void AddCurve();
    void RemoveCurve();  // the last one, unless it is the only one
    void SetLoop();      // joins the end to the start
    void AlignRotations(int index);
    void Straighten();
    void ResetScale();

    // Values that a template leaves out follow from the points: joints are aligned, nothing is scaled, and
    // rotations follow the path.
    static constexpr auto record() {
        using S = BezierSpline;
        return fields(field(&S::splineSteps, "splineSteps"),
            field(&S::rotationAlignmentType, "rotationAlignmentType"), field(&S::targetMesh, "targetMesh"),
            field(&S::m_modes, "modes"), field(&S::m_points, "points"), field(&S::m_rotations, "rotations"),
            field(&S::m_scales, "scales"));
    }

protected:
    void wake() override;

private:
    [[nodiscard]] static std::size_t at(int index) { return static_cast<std::size_t>(index); }
    [[nodiscard]] bool closed() const;
    [[nodiscard]] glm::quat rawRotation(float t) const;  // along the path, upright
    [[nodiscard]] glm::quat between(float t) const;
    void EnforceMode(int index);
    void resetRotations();
    void setAtBothEnds(std::vector<glm::vec3>& values, int index, const glm::vec3& value) const;

    std::vector<BezierControlPointMode> m_modes;  // one for each joint
    std::vector<glm::vec3> m_points{{0, 0, 0}, {0, 0, 1}, {0, 0, 2}, {0, 0, 3}};
    std::vector<glm::vec3> m_rotations;  // angles in degrees
    std::vector<glm::vec3> m_scales;
};
