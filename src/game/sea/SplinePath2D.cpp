/*
 * Stores a path of joined cubic curves, edits it and measures it. `points` holds an anchor, two
 * handles, the next anchor and so on: an open path of n segments has 3n + 1 points, a closed one
 * 3n, with its last segment running back to point 0. `lockStatus` runs beside it with one entry
 * for each anchor, so code that adds or removes an anchor has to change both. After anchors
 * change, the handles that are derived from them are placed anew. Lengths are found by walking the
 * curves in short straight steps.
 */
#include "sea/SplinePath2D.h"

#include <glm/geometric.hpp>

using enum AnchorStatus;

namespace {

// Normalizing a zero vector would give NaN. Here it stays zero, which stands for "no direction"
// when two points coincide.
glm::vec3 unit(const glm::vec3& of) { return of == glm::vec3(0) ? of : glm::normalize(of); }

// Estimates the curve's length from its handles and its ends, and takes ten steps for each unit at
// resolution 1. Points at 0, 1, 2 and 3 on a line give 3 * 0.5 + 3 = 4.5, so 45 steps. There is at
// least one step, as the callers divide by the result.
int divisionsOf(const std::array<glm::vec3, 4>& p, float resolution) {
    const float handles = glm::distance(p[0], p[1]) + glm::distance(p[1], p[2]) + glm::distance(p[2], p[3]);
    const float length = handles * 0.5f + glm::distance(p[0], p[3]);
    return std::max(static_cast<int>(std::ceil(length * resolution * 10)), 1);
}

// The curve is computed in x and y only, and z comes out as 0.
glm::vec3 evaluate(const std::array<glm::vec3, 4>& p, float t) {
    return {Bezier::EvaluateCubic(p[0], p[1], p[2], p[3], t), 0};
}

}  // namespace

glm::vec2 Bezier::EvaluateQuadratic(const glm::vec2& a, const glm::vec2& b, const glm::vec2& c, float t) {
    t = std::clamp(t, 0.f, 1.f);
    return glm::mix(glm::mix(a, b, t), glm::mix(b, c, t), t);
}
// Mixes the quadratic curves over the first three and the last three points. For 0, 0, 1, 1 and t
// = 0.5 these give 0.25 and 0.75, and the result is 0.5.
glm::vec2 Bezier::EvaluateCubic(
    const glm::vec2& a, const glm::vec2& b, const glm::vec2& c, const glm::vec2& d, float t) {
    return glm::mix(EvaluateQuadratic(a, b, c, t), EvaluateQuadratic(b, c, d, t), std::clamp(t, 0.f, 1.f));
}

// A new path is one open segment, two units wide around `centre`. For CORNER both handles lie on
// their anchors, which makes it a straight line.
SplinePath2D::SplinePath2D(const glm::vec3& centre, AnchorStatus status) : lockStatus{status, status} {
    const glm::vec3 left(-1, 0, 0), right(1, 0, 0);
    const bool corner = status == CORNER;
    for (const glm::vec3& each :
        {left, corner ? left : glm::vec3(-0.5, 0.5, 0), corner ? right : glm::vec3(-0.5, -0.5, 0), right})
        points.push_back(centre + each);
}

// ---- Along the path -----------------------------------------------------------------------------

std::optional<std::array<glm::vec3, 4>> SplinePath2D::GetPointsInSegment(int segment) const {
    if (segment < 0 || segment >= SegmentCount()) return std::nullopt;
    const int first = segment * 3;
    // Only the end can pass the last point: in a closed path of six points, segment 1 takes the
    // points 3, 4, 5 and 0.
    return std::array{(*this)[first], (*this)[first + 1], (*this)[first + 2], (*this)[LoopIndex(first + 3)]};
}

std::vector<glm::vec3> SplinePath2D::GetEquidistancePoints(float spacing, float resolution) const {
    std::vector<glm::vec3> even{points.front() + offset};
    // With a spacing of 0 the inner loop below would never end.
    if (spacing <= 0) return even;
    glm::vec3 previous = points.front();
    float carried = 0;
    for (int segment = 0; segment < SegmentCount(); ++segment) {
        const auto curve = GetPointsInSegment(segment).value();
        const int divisions = divisionsOf(curve, resolution);
        for (int i = 1; i <= divisions; ++i) {
            const glm::vec3 next = evaluate(curve, static_cast<float>(i) / static_cast<float>(divisions));
            carried += glm::distance(previous, next);
            // `carried` is the length walked since the last point put out. With spacing 1, 0.8
            // carried and a step of 0.5 it is 1.3: the new point lies 0.3 back from `next`, and
            // 0.3 is carried on, also into the next segment. One step may yield several points.
            while (carried >= spacing) {
                carried -= spacing;
                previous = next + unit(previous - next) * carried;
                even.push_back(previous + offset);
            }
            previous = next;
        }
    }
    return even;
}

// The sum runs on over the segments: lengths of 2 and 3 give 2 and 5. The steps are those of
// `GetEquidistancePoints`, so both measure the same curve.
std::vector<float> SplinePath2D::pointDistances(float resolution) const {
    std::vector<float> lengths;
    glm::vec3 previous = points.front();
    float length = 0;
    for (int segment = 0; segment < SegmentCount(); ++segment) {
        const auto curve = GetPointsInSegment(segment).value();
        const int divisions = divisionsOf(curve, resolution);
        for (int i = 1; i <= divisions; ++i) {
            const glm::vec3 next = evaluate(curve, static_cast<float>(i) / static_cast<float>(divisions));
            length += glm::distance(previous, next);
            previous = next;
        }
        lengths.push_back(length);
    }
    return lengths;
}

// ---- Handles that follow by themselves ----------------------------------------------------------

// Returns the two handles of an anchor. They lie on one line through it, each half as far away as the next
// anchor on its side. `before` and `after` are the numbers of these anchors, or -1 if there is none.
std::array<glm::vec3, 2> SplinePath2D::handlesOf(const glm::vec3& anchor, int before, int after) const {
    const glm::vec3 back = before < 0 ? glm::vec3(0) : (*this)[before] - anchor;
    const glm::vec3 ahead = after < 0 ? glm::vec3(0) : (*this)[after] - anchor;
    // Both directions are normalized first, so the nearer anchor counts as much as the farther
    // one. For an anchor at 0 with neighbours at -4 and 2, `along` is -1 and the handles lie at -2
    // and 1. Where a neighbour is missing, its length is 0 and the handle on that side lies on the
    // anchor.
    const glm::vec3 along = unit(unit(back) - unit(ahead));
    return {anchor + along * glm::length(back) * 0.5f, anchor - along * glm::length(ahead) * 0.5f};
}

void SplinePath2D::AutoSetAnchorControlPoints(int anchor) {
    const auto handles = handlesOf((*this)[anchor], has(anchor - 3) ? LoopIndex(anchor - 3) : -1,
        has(anchor + 3) ? LoopIndex(anchor + 3) : -1);
    if (has(anchor - 1)) looped(anchor - 1) = handles[0];
    if (has(anchor + 1)) looped(anchor + 1) = handles[1];
}

// The end anchors of an open path have a neighbour on one side only. Their handles go halfway to
// the other handle of the same segment, so the inner anchors have to be done before.
void SplinePath2D::AutoSetStartAndEndControls() {
    if (closed) return;
    const std::size_t last = points.size() - 1;
    points[1] = (points[0] + points[2]) * 0.5f;
    points[last - 1] = (points[last] + points[last - 2]) * 0.5f;
}

void SplinePath2D::AutoSetAllControlPoints() {
    for (int anchor = 0; anchor < PointCount(); anchor += 3) AutoSetAnchorControlPoints(anchor);
    AutoSetStartAndEndControls();
}

void SplinePath2D::AutoSetAllAffectedControlPoints(int anchor) {
    for (const int each : {anchor - 3, anchor})
        if (has(each)) AutoSetAnchorControlPoints(LoopIndex(each));
    AutoSetStartAndEndControls();
}

// Places the handles of the anchors on both sides anew, up to the first anchor that isn't AUTO.
void SplinePath2D::ChainAutoSet(int anchor) {
    for (int i = anchor - 3; i >= 0 && GetAnchorStatus(i) == AUTO; i -= 3) AutoSetAnchorControlPoints(i);
    for (int i = anchor + 3; i < PointCount() && GetAnchorStatus(i) == AUTO; i += 3)
        AutoSetAnchorControlPoints(i);
}

// ---- Segments -----------------------------------------------------------------------------------

void SplinePath2D::AddSegment(const glm::vec3& anchor, AnchorStatus status) {
    // Expects an open path, whose last point is an anchor. The new anchor gets the number `end` +
    // 3.
    const int end = PointCount() - 1;
    const bool fromCorner = lockStatus.back() == CORNER;
    const glm::vec3 from = points.back();
    // Mirrors the handle before the old end, so that the path runs on without a bend: an anchor at
    // 4 with a handle at 3 gets the new one at 5.
    points.push_back(fromCorner ? from : from * 2.f - (*this)[end - 1]);
    points.push_back(status == CORNER ? anchor : (from + anchor) * 0.5f);
    points.push_back(anchor);
    lockStatus.push_back(status);
    if (status != CORNER && fromCorner) AutoSetAnchorControlPoints(end + 3);
    if (setControlPointsAutomatically) AutoSetAllAffectedControlPoints(end + 3);
    ChainAutoSet(end + 3);
}

void SplinePath2D::SplitSegment(const glm::vec3& anchor, int segment, AnchorStatus status) {
    if (segment < 0 || segment >= SegmentCount()) return;
    const int place = segment * 3 + 3;
    // The new anchor and its handles go between the two handles of the segment, so each old handle
    // stays with its anchor. In segment 0 they become the points 2, 3 and 4, and the old point 2
    // becomes 5.
    points.insert(points.begin() + place - 1, {anchor, anchor, anchor});
    lockStatus.insert(lockStatus.begin() + segment + 1, status);
    if (setControlPointsAutomatically)
        AutoSetAllAffectedControlPoints(place);
    else if (status != CORNER)
        AutoSetAnchorControlPoints(place);
    ChainAutoSet(place);
}

void SplinePath2D::DeleteSegment(int anchor) {
    if (anchor < 0 || anchor >= PointCount() || SegmentCount() < (closed ? 3 : 2)) return;
    // Three points go in each case. In an open path of seven, deleting anchor 3 takes 2 to 4,
    // deleting 0 takes 0 to 2, and deleting 6 takes 4 to 6.
    int first = anchor - 1;
    if (anchor == 0) {
        // The last point of a closed path is the handle before anchor 0. It takes over the place
        // of point 2, the handle before the anchor that now becomes the first.
        if (closed) points.back() = points[2];
        first = 0;
    } else if (anchor == PointCount() - 1) {
        first = anchor - 2;
    }
    points.erase(points.begin() + first, points.begin() + first + 3);
    lockStatus.erase(lockStatus.begin() + anchor / 3);
    ChainAutoSet(anchor);
}

void SplinePath2D::translate(const glm::vec3& by) {
    for (glm::vec3& each : points) each += by;
}

void SplinePath2D::MoveSegment(int segment, const glm::vec3& by, const glm::vec3& heldAt) {
    if (segment < 0 || segment >= SegmentCount()) return;
    const int first = segment * 3, near = first + 1, far = first + 2;
    const float toNear = glm::distance((*this)[near], heldAt), toFar = glm::distance((*this)[far], heldAt);
    // The handle nearer to the held place moves more: at distances 1 and 3 the near one gets 3/4
    // of the way and the far one 1/4. The lower limit avoids a division by 0 when both lie at that
    // place.
    const float both = std::max(toNear + toFar, 1e-6f);
    for (const int anchor : {first, LoopIndex(first + 3)}) {
        // Handles that are to be moved singly can't stay bound to a corner or be computed. A
        // corner becomes FREE without its handles being placed first; AUTO becomes LOCK, which
        // leaves them where they are.
        if (GetAnchorStatus(anchor) == CORNER) SetAnchorStatus(anchor, FREE, true);
        if (GetAnchorStatus(anchor) == AUTO) SetAnchorStatus(anchor, LOCK);
    }
    MovePoint(near, (*this)[near] + by * (toFar / both));
    MovePoint(far, (*this)[far] + by * (toNear / both));
}

// ---- Points -------------------------------------------------------------------------------------

void SplinePath2D::MovePoint(int point, const glm::vec3& to, bool force) {
    if (point < 0 || point >= PointCount()) return;
    const bool isAnchor = point % 3 == 0;
    if (!force && !isAnchor && setControlPointsAutomatically) return;
    const glm::vec3 by = to - (*this)[point];
    points[at(point)] = to;
    // A forced move writes this one point; handles and neighbours don't follow.
    if (force) return;
    if (setControlPointsAutomatically) return AutoSetAllAffectedControlPoints(point);
    if (isAnchor) {
        for (const int handle : {point + 1, point - 1})
            if (has(handle)) looped(handle) += by;
        if (GetAnchorStatus(point) == AUTO) AutoSetAnchorControlPoints(point);
        return ChainAutoSet(point);
    }
    // Point 2 belongs to anchor 3 and faces point 4, so its side is 1; point 4 belongs to the same
    // anchor and faces 2, so its side is -1.
    const int side = (point + 1) % 3 == 0 ? 1 : -1;  // the side on which the handle's anchor lies
    const int anchor = LoopIndex(point + side), opposite = point + 2 * side;
    if (GetAnchorStatus(anchor) != LOCK || !has(opposite)) return;
    const glm::vec3 middle = (*this)[anchor];
    glm::vec3& other = looped(opposite);
    // The opposite handle turns with the moved one, but keeps its own distance from the anchor.
    other = middle + unit(middle - to) * glm::distance(middle, other);
}

void SplinePath2D::SetAnchorStatus(int anchor, AnchorStatus status, bool withoutAdjustment) {
    if (anchor < 0 || anchor >= PointCount()) return;
    const AnchorStatus before = GetAnchorStatus(anchor);
    if (withoutAdjustment) {
    } else if (status == CORNER) {
        for (const int handle : {anchor - 1, anchor + 1})
            if (has(handle)) looped(handle) = (*this)[anchor];
    } else if (status == AUTO || before == CORNER || (status == LOCK && before == FREE)) {
        AutoSetAnchorControlPoints(anchor);
    }
    ChainAutoSet(anchor);
    lockStatus[at(anchor / 3)] = status;
}

std::array<glm::vec3, 2> SplinePath2D::CalculateAnchorControlPointsPositions(
    const glm::vec3& anchor, int segment) const {
    const int before = segment * 3 - 3;
    return handlesOf(anchor, has(before) ? LoopIndex(before) : -1, LoopIndex(segment * 3 + 3));
}

// ---- The whole path -----------------------------------------------------------------------------

void SplinePath2D::setClosed(bool closes) {
    if (closed == closes) return;
    closed = closes;
    if (!closed) {
        // The two handles that closing added are the last two points.
        points.resize(points.size() - 2);
        if (setControlPointsAutomatically) AutoSetStartAndEndControls();
        return;
    }
    const int last = PointCount() - 1;
    const glm::vec3 behindLast = (*this)[last] * 2.f - (*this)[last - 1],
                    beforeFirst = points[0] * 2.f - points[1];
    // Point 0 finds its handle before it at the very end, so `beforeFirst` has to come last. Four
    // points become six, and one segment becomes two. The handles are computed only after this,
    // since `LoopIndex` wraps at the number of points.
    points.insert(points.end(), {behindLast, beforeFirst});
    if (setControlPointsAutomatically)
        for (const int anchor : {0, last}) AutoSetAnchorControlPoints(anchor);
    ChainAutoSet(0);
    ChainAutoSet(last);
}

void SplinePath2D::setAutoSetControlPoints(bool automatic) {
    if (std::exchange(setControlPointsAutomatically, automatic) == automatic) return;
    // Switching it off leaves the handles where they were computed.
    if (automatic) AutoSetAllControlPoints();
}
