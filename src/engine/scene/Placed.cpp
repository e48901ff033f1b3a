/*
 * Keeps an object's place relative to its parent and works out its place in the world only when
 * asked. Setters store local values and call `change`, which marks this place and raises a counter
 * shared by all places. `world` returns its stored result while that counter stands still;
 * otherwise it brings the parent up to date first and compares stamps to see whether it must
 * calculate anew. Rectangles take x and y from their anchors and the parent's size instead of
 * `m_position`. The shared counters have no lock, so places belong to one thread at a time.
 */
#include "scene/Placed.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace {

// Stamps begin at 1, which leaves 0 to mean "no parent".
std::uint64_t lastStamp = 0;
// Counts changes of all places. As long as it stays the same, no place has to be calculated anew.
std::uint64_t changes = 1;

glm::vec2 flat(const glm::vec3& v) { return {v.x, v.y}; }

// The scale of things that grow in is 0 for a moment. Points are then mapped to the middle, since dividing by
// 0 would give no place at all.
float inverted(float scale) { return std::abs(scale) < 1e-12f ? 0 : 1 / scale; }

}  // namespace

glm::quat rotationFrom(const glm::vec3& degrees) {
    // The rightmost factor acts first: z, then x, then y. `anglesOf` relies on this order.
    const glm::vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, glm::vec3(0, 1, 0)) * glm::angleAxis(r.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(r.z, glm::vec3(0, 0, 1));
}

glm::vec3 anglesOf(const glm::quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);  // its columns are the axes; m[2] is the direction of z
    // For this order of turns m[2].y is minus the sine of x: at 30 degrees it is -0.5. Rounding
    // may push it slightly past 1, where `asin` would give no number, hence the clamp.
    const float sinX = std::clamp(-m[2].y, -1.f, 1.f);
    glm::vec3 r{std::asin(sinX), 0, 0};
    if (std::abs(sinX) < 0.99999f) {
        r.y = std::atan2(m[2].x, m[2].z);
        r.z = std::atan2(m[0].y, m[1].y);
    } else {  // looking straight up or down, y and z turn the same way
        // z stays 0 and y takes the whole turn.
        r.y = std::atan2(-m[0].z, m[0].x);
    }
    return glm::degrees(r);
}

// The flag concerns this place alone. The counter makes the places below it look again, as they
// hold no flag of their own for a change above.
void Placed::change() {
    m_changed = true;
    ++changes;
}

const Placed::World& Placed::world() const {
    if (m_world.asOf == changes) return m_world;
    m_world.asOf = changes;
    // Goes up to the root first. A parent that was calculated anew has a new stamp, which no
    // longer matches the one remembered here.
    const World* above = m_parent ? &m_parent->world() : nullptr;
    if (m_changed || m_world.parentStamp != (above ? above->stamp : 0)) follow(above);
    return m_world;
}

// Calculates the place in the world. This is a function of its own to keep `world` short, which is called
// thousands of times in a frame and mostly has nothing to calculate.
void Placed::follow(const World* above) const {
    glm::vec3 at = m_position;
    m_world.size = {0, 0};
    if (m_rectangle) {
        const glm::vec2 parentSize = above ? above->size : glm::vec2(0, 0);
        const glm::vec2 parentPivot = above ? m_parent->pivot() : glm::vec2(0, 0);
        const glm::vec2 pivotPoint = anchorPoint(parentSize, parentPivot) + m_rectangle->anchored;
        at = {pivotPoint, m_position.z};
        // Anchors from 0 to 1 in a parent 200 wide with a `sizeDelta` of -20 give a width of 180.
        m_world.size =
            m_rectangle->sizeDelta + (m_rectangle->anchors.max - m_rectangle->anchors.min) * parentSize;
    }
    // Points are scaled first, then turned, then moved.
    const glm::mat4 local =
        glm::scale(glm::translate(glm::mat4(1), at) * glm::mat4_cast(m_rotation), m_scale);
    m_world.matrix = above ? above->matrix * local : local;
    // Kept beside the matrix, whose axes also contain the scale.
    m_world.rotation = above ? above->rotation * m_rotation : m_rotation;
    m_world.parentStamp = above ? above->stamp : 0;
    m_world.stamp = ++lastStamp;
    m_world.onRectangle = m_rectangle || (above && above->onRectangle);
    m_changed = false;
}

glm::vec2 Placed::anchorPoint(const glm::vec2& parentSize, const glm::vec2& parentPivot) const {
    const Rectangle& r = *m_rectangle;
    // Measured from the parent's pivot: with anchors 0 and 1, pivot 0.25, parent pivot 0.5 and a
    // width of 200 this is (0.25 - 0.5) * 200 = -50.
    return parentSize * (glm::mix(r.anchors.min, r.anchors.max, r.pivot) - parentPivot);
}

glm::vec2 Placed::anchorPoint() const {
    return m_parent ? anchorPoint(m_parent->size(), m_parent->pivot()) : glm::vec2(0, 0);
}

glm::vec3 Placed::localPosition() const {
    return m_rectangle ? glm::vec3(anchorPoint() + m_rectangle->anchored, m_position.z) : m_position;
}

// Clips write their values in each frame, so the same value again mustn't count as a change.
void Placed::setLocalPosition(const glm::vec3& position) {
    // A rectangle can't take this shortcut, since its x and y in `m_position` may be outdated:
    // `setAnchoredPosition` doesn't touch them.
    if (!m_rectangle && position == m_position) return;
    if (m_rectangle) m_rectangle->anchored = flat(position) - anchorPoint();
    m_position = position;
    change();
}

glm::vec3 Placed::localAngles() const { return anglesOf(m_rotation); }
void Placed::setLocalRotation(const glm::quat& rotation) {
    if (rotation != m_rotation) {
        m_rotation = rotation;
        change();
    }
}
void Placed::setLocalAngles(const glm::vec3& degrees) { setLocalRotation(rotationFrom(degrees)); }
void Placed::setLocalScale(const glm::vec3& scale) {
    if (scale != m_scale) {
        m_scale = scale;
        change();
    }
}

glm::vec3 Placed::position() const { return world().matrix[3]; }
glm::quat Placed::rotation() const { return world().rotation; }
glm::vec3 Placed::angles() const { return anglesOf(rotation()); }

// Lengths have no sign, so a mirrored scale of -2 reads as 2.
glm::vec3 Placed::worldScale() const {
    const glm::mat4& m = world().matrix;
    return {glm::length(glm::vec3(m[0])), glm::length(glm::vec3(m[1])), glm::length(glm::vec3(m[2]))};
}

glm::vec3 Placed::toWorld(const glm::vec3& local) const { return worldMatrix() * glm::vec4(local, 1); }

// Undoes the places from the root downwards, each in reverse order: move, turn, scale. Inverting
// the matrix instead would fail for a scale of 0.
glm::vec3 Placed::toLocal(const glm::vec3& world) const {
    const glm::vec3 above = m_parent ? m_parent->toLocal(world) : world;
    const glm::vec3 turned = glm::inverse(m_rotation) * (above - localPosition());
    return turned * glm::vec3(inverted(m_scale.x), inverted(m_scale.y), inverted(m_scale.z));
}

void Placed::setPosition(const glm::vec3& world) {
    setLocalPosition(m_parent ? m_parent->toLocal(world) : world);
}
void Placed::setRotation(const glm::quat& world) {
    setLocalRotation(m_parent ? glm::inverse(m_parent->rotation()) * world : world);
}
void Placed::setAngles(const glm::vec3& degrees) { setRotation(rotationFrom(degrees)); }

void Placed::makeRectangle() {
    if (m_rectangle) return;
    // Read before the rectangle exists, since `localPosition` would then answer from its anchors.
    // Setting it again works out the anchored position that keeps the object where it is.
    const glm::vec3 at = localPosition();
    m_rectangle = std::make_unique<Rectangle>();
    setLocalPosition(at);
}

Placed::Rectangle& Placed::rectangle() {
    makeRectangle();
    // The change is noted before the caller writes. Nothing may ask for the world place in
    // between, or the new value would go unnoticed, so don't keep the reference for later writes.
    change();
    return *m_rectangle;
}

Anchors Placed::anchors() const { return m_rectangle ? m_rectangle->anchors : Anchors(); }
glm::vec2 Placed::pivot() const { return m_rectangle ? m_rectangle->pivot : glm::vec2(0, 0); }
glm::vec2 Placed::anchoredPosition() const { return m_rectangle ? m_rectangle->anchored : flat(m_position); }
glm::vec2 Placed::sizeDelta() const { return m_rectangle ? m_rectangle->sizeDelta : glm::vec2(0, 0); }
// These setters turn a plain place into a rectangle. New anchors or a new pivot leave the anchored
// position as it is, so the rectangle may move.
void Placed::setAnchors(const Anchors& anchors) { rectangle().anchors = anchors; }
void Placed::setPivot(const glm::vec2& pivot) { rectangle().pivot = pivot; }
void Placed::setAnchoredPosition(const glm::vec2& position) { rectangle().anchored = position; }
void Placed::setSizeDelta(const glm::vec2& delta) { rectangle().sizeDelta = delta; }

void Placed::setSize(const glm::vec2& size) {
    // The part that the anchors span: 100 for anchors 0.25 and 0.75 in a parent 200 wide. A size
    // of 150 then needs a delta of 50.
    const glm::vec2 spanned = world().size - sizeDelta();
    setSizeDelta(size - spanned);
}

std::array<glm::vec3, 4> Placed::worldCorners() const {
    const glm::vec2 a = lowerLeft();
    const glm::vec2 b = a + size();
    // Starts at the lower left and goes by way of the corner above it.
    return {toWorld({a, 0}), toWorld({a.x, b.y, 0}), toWorld({b, 0}), toWorld({b.x, a.y, 0})};
}

// The parent stays as it was, and the copy gets a rectangle of its own.
void Placed::copyPlace(const Placed& other) {
    m_position = other.m_position;
    m_rotation = other.m_rotation;
    m_scale = other.m_scale;
    m_rectangle = other.m_rectangle ? std::make_unique<Rectangle>(*other.m_rectangle) : nullptr;
    change();
}

void Placed::setPlaceParent(const Placed* parent, bool keepWorldPlace) {
    if (!keepWorldPlace) {
        m_parent = parent;
        change();
        return;
    }
    // All three must be read while the old parent is still set.
    const glm::vec3 at = position();
    const glm::quat turn = rotation();
    const glm::vec3 scale = worldScale();
    m_parent = parent;
    change();
    const glm::vec3 above = parent ? parent->worldScale() : glm::vec3(1, 1, 1);
    // `worldScale` has lost the signs, so the mirroring comes from the old local scale.
    const glm::vec3 mirrored = glm::sign(m_scale);
    // A world scale of 2 under a parent scaled by 4 becomes 0.5.
    setLocalScale(
        glm::vec3(scale.x * inverted(above.x), scale.y * inverted(above.y), scale.z * inverted(above.z)) *
        mirrored);
    setRotation(turn);
    setPosition(at);
}
