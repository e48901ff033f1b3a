/*
 * Evaluates and edits a path of joined cubic curves. A `t` on the path is first mapped to a curve,
 * or to two neighbouring values, and then interpolated there. Points are stored in the object's
 * space, while rotations computed from the path follow its direction in the world. When a point or
 * mode is set, EnforceMode lets one handle of the joint follow the other. On a closed path the
 * first and last points are one joint stored twice, so the setters write both. Points, rotations
 * and scales must have equal counts, which wake establishes.
 */
#include "render/BezierSpline.h"

#include "render/BezierMesh.h"

#include <glm/gtc/quaternion.hpp>

namespace {

// The rotation that looks along `forward` and is as upright as possible.
glm::quat lookAlong(const glm::vec3& forward) {
    const glm::vec3 up(0, 1, 0), side = glm::cross(up, forward);
    // Straight up or down leaves no side direction to build on, so a quarter turn about x brings z
    // there.
    if (glm::length(side) < 1e-6f)
        return glm::angleAxis(forward.y > 0 ? -1.5707963f : 1.5707963f, glm::vec3(1, 0, 0));
    const glm::vec3 right = glm::normalize(side);
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

// Returns a rotation between two others. `part` is how far it is from the first to the second, on the shorter
// way round.
glm::quat mixed(const glm::quat& from, const glm::quat& to, float part) {
    // q and -q mean the same rotation, but blending with the one whose dot product is negative
    // would go the long way.
    const glm::quat near = glm::dot(from, to) < 0 ? -to : to;
    return glm::normalize(from * (1 - part) + near * part);
}

struct Between {
    std::size_t first;
    float part;
};
// For `count` values that are spread evenly from 0 to 1: finds the two values between which `t` lies, and how
// far `t` is on the way from the first to the second.
Between betweenPoints(std::size_t count, float t) {
    const float way = t * static_cast<float>(count - 1);
    // Stops at count - 2 so that a second value exists: with 4 values, t = 1 gives first 2 and
    // part 1, and t = 0.5 gives first 1 and part 0.5. Needs at least two values.
    const float first = std::clamp(std::floor(way), 0.f, static_cast<float>(count - 2));
    return {static_cast<std::size_t>(first), std::clamp(way - first, 0.f, 1.f)};
}

}  // namespace

// ---- One curve, and a chain of them -------------------------------------------------------------

glm::vec3 Bezier::GetPoint(std::span<const glm::vec3, 4> p, float t) {
    t = std::clamp(t, 0.f, 1.f);
    const float s = 1 - t;
    return s * s * s * p[0] + 3 * s * s * t * p[1] + 3 * s * t * t * p[2] + t * t * t * p[3];
}

glm::vec3 Bezier::GetFirstDerivative(std::span<const glm::vec3, 4> p, float t) {
    t = std::clamp(t, 0.f, 1.f);
    const float s = 1 - t;
    return 3 * s * s * (p[1] - p[0]) + 6 * s * t * (p[2] - p[1]) + 3 * t * t * (p[3] - p[2]);
}

Bezier::Place Bezier::placeAt(std::size_t points, float t) {
    // The end belongs to the last curve; the formula below would name one that doesn't exist. With
    // 7 points, t = 0.75 gives way 1.5: the curve from point 3, at 0.5.
    if (t >= 1) return {points - 4, 1};
    const float way = std::max(t, 0.f) * static_cast<float>((points - 1) / 3);
    const auto curve = static_cast<std::size_t>(way);
    return {curve * 3, way - static_cast<float>(curve)};
}

// ---- The path -----------------------------------------------------------------------------------

void BezierSpline::wake() {
    splineSteps = std::max(splineSteps, 1);
    if (m_points.size() < 4 || m_points.size() % 3 != 1)
        throw std::runtime_error(
            fmt::format("{}: a path has 4, 7, 10 ... points, not {}", object().path(), m_points.size()));
    // Every third point is a joint, so 4 points have 2 modes and 7 have 3.
    m_modes.resize(m_points.size() / 3 + 1, BezierControlPointMode::Aligned);
    m_scales.resize(m_points.size(), glm::vec3(1));
    if (m_rotations.size() != m_points.size()) resetRotations();
}

bool BezierSpline::closed() const { return targetMesh && targetMesh->Loop(); }

glm::vec3 BezierSpline::GetPoint(float t) const {
    const auto [first, part] = Bezier::placeAt(m_points.size(), t);
    return object().toWorld(Bezier::GetPoint(std::span(m_points).subspan(first).first<4>(), part));
}

glm::quat BezierSpline::GetRotation(float t) const {
    // Handles have rotations too: the one of point i applies at t = i / (points - 1), just where
    // resetRotations samples it.
    const auto [first, part] = betweenPoints(m_rotations.size(), t);
    return mixed(rotationFrom(m_rotations[first]), rotationFrom(m_rotations[first + 1]), part);
}

glm::vec3 BezierSpline::GetScale(float t) const {
    const auto [first, part] = betweenPoints(m_scales.size(), t);
    return glm::mix(m_scales[first], m_scales[first + 1], part);
}

glm::quat BezierSpline::rawRotation(float t) const {
    const auto [first, part] = Bezier::placeAt(m_points.size(), t);
    const glm::vec3 along = Bezier::GetFirstDerivative(std::span(m_points).subspan(first).first<4>(), part);
    // toWorld treats `along` as a point, so the object's position is taken off again to leave a
    // direction. It is zero where points coincide, and then no turn is returned.
    const glm::vec3 inWorld = object().toWorld(along) - object().position();
    return glm::length(inWorld) > 0 ? lookAlong(glm::normalize(inWorld)) : glm::quat(1, 0, 0, 0);
}

// ---- Changing it --------------------------------------------------------------------------------

void BezierSpline::SetControlPoint(int index, const glm::vec3& point) {
    const int last = ControlPointCount() - 1;
    if (index % 3 == 0) {
        const glm::vec3 delta = point - m_points[at(index)];
        if (closed() && (index == 0 || index == last)) {
            // Both ends are the same joint, so its handles are point 1 and the last but one. `last
            // - index` is the opposite end.
            m_points[1] += delta;
            m_points[at(last - 1)] += delta;
            m_points[at(last - index)] = point;
        } else {
            if (index > 0) m_points[at(index - 1)] += delta;
            if (index < last) m_points[at(index + 1)] += delta;
        }
    }
    m_points[at(index)] = point;
    EnforceMode(index);
}

void BezierSpline::EnforceMode(int index) {
    // With 7 points, 2, 3 and 4 belong to joint 1, and 5 and 6 to joint 2.
    const int joint = (index + 1) / 3, lastJoint = CurveCount(), last = ControlPointCount() - 1;
    const BezierControlPointMode mode = m_modes[at(joint)];
    // An end of an open path has a single handle, so there is none that could follow.
    if (mode == BezierControlPointMode::Free || (!closed() && (joint == 0 || joint == lastJoint))) return;
    const int before = joint == 0 ? last - 1 : joint * 3 - 1, after = joint == lastJoint ? 1 : joint * 3 + 1;
    // The handle that was just moved stays and the other follows. If `index` is the joint itself,
    // the handle before it stays.
    const bool keepsBefore = index <= joint * 3;
    glm::vec3& follows = m_points[at(keepsBefore ? after : before)];
    const glm::vec3 middle = m_points[at(joint * 3)];
    glm::vec3 across = middle - m_points[at(keepsBefore ? before : after)];
    // Aligned keeps the follower's own distance, Mirrored takes over the other's. For joint
    // (0,0,3), a kept handle at (0,0,1) and a follower 1 away, Aligned gives (0,0,4) and Mirrored
    // (0,0,5).
    if (mode == BezierControlPointMode::Aligned && glm::length(across) > 0)
        across = glm::normalize(across) * glm::distance(middle, follows);
    follows = middle + across;
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
    const std::size_t joint = at((index + 1) / 3);
    m_modes[joint] = mode;
    if (closed() && (joint == 0 || joint + 1 == m_modes.size())) m_modes.front() = m_modes.back() = mode;
    EnforceMode(index);
}

void BezierSpline::setAtBothEnds(std::vector<glm::vec3>& values, int index, const glm::vec3& value) const {
    values[at(index)] = value;
    if (closed() && (index == 0 || index == ControlPointCount() - 1)) values.front() = values.back() = value;
}
void BezierSpline::SetControlPointRotation(int index, const glm::vec3& angles) {
    setAtBothEnds(m_rotations, index, angles);
}
void BezierSpline::SetControlPointScale(int index, const glm::vec3& scale) {
    setAtBothEnds(m_scales, index, scale);
}

void BezierSpline::AddCurve() {
    const glm::vec3 end = m_points.back(), step = glm::normalize(end - m_points[m_points.size() - 2]);
    for (int i = 1; i <= 3; ++i) m_points.push_back(end + step * static_cast<float>(i));
    m_modes.push_back(m_modes.back());
    // The former end is now an inner joint, so its new handle has to obey its mode.
    EnforceMode(ControlPointCount() - 4);
    if (closed()) {
        m_points.back() = m_points.front();
        m_modes.back() = m_modes.front();
        EnforceMode(0);
    }
    m_rotations.resize(m_points.size(), glm::vec3(m_rotations.back()));
    m_scales.resize(m_points.size(), glm::vec3(1));
}

void BezierSpline::RemoveCurve() {
    if (CurveCount() < 2) return;
    for (auto* values : {&m_points, &m_rotations, &m_scales}) values->resize(values->size() - 3);
    m_modes.pop_back();
}

void BezierSpline::SetLoop() {
    m_modes.back() = m_modes.front();
    // Setting the first point to its own position copies it to the last one and adjusts the
    // handles. This needs closed() to be true already.
    SetControlPoint(0, m_points[0]);
}

void BezierSpline::resetRotations() {
    m_rotations.resize(m_points.size());
    for (std::size_t i = 0; i < m_points.size(); ++i)
        m_rotations[i] =
            anglesOf(rawRotation(static_cast<float>(i) / static_cast<float>(m_points.size() - 1)));
}

void BezierSpline::AlignRotations(int index) {
    using enum RotationAlignmentType;
    const RotationAlignmentType type = rotationAlignmentType;
    if (type == Up) return resetRotations();
    const int last = ControlPointCount() - 1;
    const auto spread = [this](int from, int to) {
        // Both ends are read before the loop overwrites the first, and `to` keeps its rotation. If
        // from equals to, the loop doesn't run, so nothing is divided by zero.
        const glm::quat first = rotationFrom(m_rotations[at(from)]), end = rotationFrom(m_rotations[at(to)]);
        for (int i = from; i < to; ++i)
            m_rotations[at(i)] =
                anglesOf(mixed(first, end, static_cast<float>(i - from) / static_cast<float>(to - from)));
    };
    if (type == Backward || type == Bidirectional) spread(0, index);
    if (type == Forward || type == Bidirectional) spread(index, last);
}

void BezierSpline::Straighten() {
    for (std::size_t i = 1; i < m_points.size(); ++i)
        m_points[i] = m_points[0] + glm::vec3(0, 0, static_cast<float>(i));
    resetRotations();
}

void BezierSpline::ResetScale() { m_scales.assign(m_points.size(), glm::vec3(1)); }
