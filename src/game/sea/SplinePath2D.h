#pragma once

#include "data/NamedEnum.h"
#include "scene/Values.h"

#include <array>
#include <vector>

// Points on curves in a plane. `t` is clamped to 0..1.
namespace Bezier {
glm::vec2 EvaluateQuadratic(const glm::vec2& a, const glm::vec2& b, const glm::vec2& c, float t);
glm::vec2 EvaluateCubic(
    const glm::vec2& a, const glm::vec2& b, const glm::vec2& c, const glm::vec2& d, float t);
}  // namespace Bezier

// How the two handles of an anchor are placed. AUTO: computed from the neighbouring anchors; LOCK: kept
// opposite each other; FREE: each on its own; CORNER: both lie on the anchor.
#define ANCHOR_STATUSES(value) value(AUTO, 0) value(LOCK, 1) value(FREE, 2) value(CORNER, 3)
NAMED_ENUM(AnchorStatus, int, ANCHOR_STATUSES)

// A path in a plane that can be drawn by hand: curves that share their ends. Every third point is an anchor,
// through which it runs; the two between are handles.
class SplinePath2D {
public:
    using AnchorStatus = ::AnchorStatus;

    SplinePath2D() : SplinePath2D({0, 0, 0}, AnchorStatus::LOCK) {}
    SplinePath2D(const glm::vec3& centre, AnchorStatus status);

    [[nodiscard]] const glm::vec3& operator[](int point) const { return points[at(point)]; }
    [[nodiscard]] int PointCount() const { return static_cast<int>(points.size()); }
    [[nodiscard]] int SegmentCount() const { return PointCount() / 3; }
    [[nodiscard]] int LoopIndex(int point) const { return (point + PointCount()) % PointCount(); }
    [[nodiscard]] std::optional<std::array<glm::vec3, 4>> GetPointsInSegment(int segment) const;
    // Points along the path that lie `spacing` apart. The path's end is one of them only if it fits.
    [[nodiscard]] std::vector<glm::vec3> GetEquidistancePoints(float spacing, float resolution) const;
    // The length up to each segment's end.
    [[nodiscard]] std::vector<float> pointDistances(float resolution) const;

    // ---- Drawing --------------------------------------------------------------------------------
    void AddSegment(const glm::vec3& anchor, AnchorStatus status);
    void SplitSegment(const glm::vec3& anchor, int segment, AnchorStatus status);
    void DeleteSegment(int anchor);  // does nothing if it is the last segment
    void MovePoint(int point, const glm::vec3& to, bool force = false);
    void MoveSegment(int segment, const glm::vec3& by, const glm::vec3& heldAt);
    void translate(const glm::vec3& by);

    [[nodiscard]] AnchorStatus GetAnchorStatus(int point) const { return lockStatus[at(point / 3)]; }
    void SetAnchorStatus(int anchor, AnchorStatus status, bool withoutAdjustment = false);
    [[nodiscard]] bool IsClosed() const { return closed; }
    void setClosed(bool closes);
    [[nodiscard]] bool AutoSetControlPoints() const { return setControlPointsAutomatically; }
    void setAutoSetControlPoints(bool automatic);
    // The handles that a new anchor would get at this place.
    [[nodiscard]] std::array<glm::vec3, 2> CalculateAnchorControlPointsPositions(
        const glm::vec3& anchor, int segment) const;

    RECORD(SplinePath2D, points, closed, setControlPointsAutomatically, offset, lockStatus)

private:
    [[nodiscard]] static std::size_t at(int index) { return static_cast<std::size_t>(index); }
    [[nodiscard]] bool has(int point) const { return closed || (point >= 0 && point < PointCount()); }
    [[nodiscard]] glm::vec3& looped(int point) { return points[at(LoopIndex(point))]; }
    [[nodiscard]] std::array<glm::vec3, 2> handlesOf(const glm::vec3& anchor, int before, int after) const;
    void AutoSetAnchorControlPoints(int anchor);
    void AutoSetStartAndEndControls();
    void AutoSetAllControlPoints();
    void AutoSetAllAffectedControlPoints(int anchor);
    void ChainAutoSet(int anchor);

    std::vector<glm::vec3> points;
    bool closed = false, setControlPointsAutomatically = false;
    glm::vec3 offset{0, 0, 0};
    std::vector<AnchorStatus> lockStatus;  // one for each anchor
};
