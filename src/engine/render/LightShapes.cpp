/*
 * Draws rings, flashes and trails as strips and fans of triangles whose size and colour change
 * over their life. For rings and flashes, `frame` moves the time on and the common `draw` turns it
 * into a part from 0 to 1, then passes radius and colour to the shape. A trail instead records
 * where its object has been and lets each point age by itself. All of them write vertices in the
 * world straight into the list's room, then add ready-made indices.
 */
#include "render/LightShapes.h"

#include "render/OverLife.h"
#include "scene/Scene.h"

#include <glm/trigonometric.hpp>

#include <cmath>
#include <numbers>

namespace {

constexpr float wholeTurn = 2 * std::numbers::pi_v<float>;
// The number of steps around a ring. With 40 there is a step at each tip of a star and of a flower's petals.
constexpr std::size_t ringSteps = 40;
// `Trail::frame` keeps no more points than this, so the ready-made triangles and the reserved room
// always suffice.
constexpr std::size_t longestWay = 64;
constexpr int mostPoints = 16;

// How far a shape reaches in a direction, as a part of its widest reach.
float reach(RingShape shape, float angle) {
    // A power of 2 would give a circle. At 45 degrees a power of 3 reaches 1.12, out into the
    // corners, and 1.3 only 0.83.
    const auto rounded = [&](float power) {
        return std::pow(
            std::pow(std::abs(std::cos(angle)), power) + std::pow(std::abs(std::sin(angle)), power),
            -1 / power);
    };
    // Measured from the top, so that a petal or a tip points straight up.
    const float fromTop = angle - wholeTurn / 4;
    switch (shape) {
    case RingShape::square: return rounded(3);
    case RingShape::diamond: return rounded(1.3f);
    // The cosine repeats every fifth of a turn, which makes five petals that reach from 0.93 to
    // 1.074.
    case RingShape::flower: return 0.93f + 0.144f * std::abs(std::cos(2.5f * fromTop));
    case RingShape::star: {
        constexpr float side = wholeTurn / 10;  // from a tip to the notch beside it
        // The angle to the nearest of five tips, from 0 at the tip to `side` at the notch.
        const float beside = std::abs(std::remainder(fromTop, 2 * side));
        // Never less than 0.11, which rounds off the tip.
        const float blunt = std::hypot(beside, 0.11f);
        // The straight line from a tip at 1.14 to a notch at 0.7, given as a distance for each
        // angle. Because of the blunting the tip itself reaches only about 1.
        return 0.8f * std::sin(side) / (1.14f * std::sin(blunt) + 0.7f * std::sin(side - blunt));
    }
    default: return 1;
    }
}

// The triangles of a strip. For each point on the way it has a vertex on the left and one on the right.
template <std::size_t steps>
constexpr std::array<std::uint16_t, steps * 6> stripTriangles = [] {
    // Step 0 gives 0, 1, 3 and 0, 3, 2; step 1 gives 2, 3, 5 and 2, 5, 4. So `steps` steps need
    // one more pair of vertices than there are steps.
    std::array<std::uint16_t, steps * 6> result{};
    std::size_t next = 0;
    for (std::size_t step = 0; step < steps; ++step)
        for (const std::size_t corner : {0, 1, 3, 0, 3, 2})
            result[next++] = static_cast<std::uint16_t>(step * 2 + corner);
    return result;
}();

// The triangles around a middle, which is the first vertex.
constexpr auto fanTriangles = [] {
    // The first index of each triangle stays 0, the middle. The last triangle is 0, 32, 33, so a
    // fan needs its first corner again at the end.
    std::array<std::uint16_t, mostPoints * 6> result{};
    for (std::size_t i = 0; i < mostPoints * 2; ++i) {
        result[i * 3 + 1] = static_cast<std::uint16_t>(i + 1);
        result[i * 3 + 2] = static_cast<std::uint16_t>(i + 2);
    }
    return result;
}();

}  // namespace

// Uses the largest radius of the whole life, so the box doesn't depend on the time.
Bounds LightShape::bounds() const {
    Bounds all;
    const float widest =
        m_radiusOverLife.empty() ? 0 : *std::max_element(m_radiusOverLife.begin(), m_radiusOverLife.end());
    all.include({-widest, -widest, 0});
    all.include({widest, widest, 0});
    return all.placed(object().worldMatrix());
}

void LightShape::enable() {
    Renderer::enable();
    // Time below zero is the delay. With a delay of 0.5 and a life of 2, the shape is seen from
    // 0.5 to 2.5 seconds after it is enabled. Enabling it again starts it over.
    m_time = -m_delay;
}

void LightShape::frame() { m_time += static_cast<float>(scene().clock().frame()); }

void LightShape::draw(DrawList& list) {
    const float part = m_time / m_life;
    if (part >= 0 && part < 1)
        draw(list, along(m_radiusOverLife, part), along(m_colourOverLife, part, Colour(), mix), part);
}

void Ring::draw(DrawList& list, float radius, const Colour& colour, float part) {
    const glm::mat4& place = object().worldMatrix();
    // Where the width is more than the radius, the inner edge stays in the middle and the ring is
    // a full disc.
    const float within = std::max(0.f, radius - along(m_widthOverLife, part, 0.1f));
    const TextureArea area = m_sprite ? m_sprite->area() : TextureArea();
    // Only the middle column of the sprite is used: its `min.y` lies on the inner edge and its
    // `max.y` on the outer one, the same all around.
    const float across = (area.min.x + area.max.x) / 2;
    const VertexColour light = vertexColour(colour);
    // One pair more than there are steps: the last lies on the first and closes the ring.
    const std::span<Vertex> vertices = list.room((ringSteps + 1) * 2);
    for (std::size_t i = 0; i <= ringSteps; ++i) {
        const float angle = wholeTurn * static_cast<float>(i) / static_cast<float>(ringSteps);
        const glm::vec4 way = glm::vec4(std::cos(angle), std::sin(angle), 0, 0) * reach(m_shape, angle);
        vertices[i * 2] = {
            place * (way * within + glm::vec4(0, 0, 0, 1)), {}, {across, area.min.y}, {}, light};
        vertices[i * 2 + 1] = {
            place * (way * radius + glm::vec4(0, 0, 0, 1)), {}, {across, area.max.y}, {}, light};
    }
    list.add(look(m_sprite ? m_sprite->texture().get() : nullptr), stripTriangles<ringSteps>);
}

void Flash::draw(DrawList& list, float radius, const Colour& colour, float part) {
    const glm::mat4& place = object().worldMatrix();
    // Tips and notches take turns, so there are two corners for each point. The limit of 16 keeps
    // them within `fanTriangles`.
    const int corners = 2 * std::clamp(m_points, 1, mostPoints);
    const VertexColour light = vertexColour(colour);
    // The middle, all corners, and the first corner once more to close the fan.
    const std::span<Vertex> vertices = list.room(static_cast<std::size_t>(corners) + 2);
    vertices[0] = {place[3], {}, {}, {}, vertexColour(m_core)};
    for (int i = 0; i <= corners; ++i) {
        // `part * m_life` is the seconds since the delay ended, so `m_spin` is in degrees per
        // second.
        const float angle = glm::radians(m_turn + m_spin * part * m_life) +
                            wholeTurn * static_cast<float>(i) / static_cast<float>(corners);
        // The tips are shortened unevenly, as if by chance.
        const float shorter = std::abs(std::sin(static_cast<float>(i % corners) * 2.4f)) * m_uneven;
        // Even corners are tips, odd ones notches. The remainder in `shorter` gives the closing
        // corner the same length as the first.
        const float far = radius * (i % 2 == 0 ? 1 - shorter : m_inner);
        vertices[static_cast<std::size_t>(i) + 1] = {
            place * glm::vec4(std::cos(angle) * far, std::sin(angle) * far, 0, 1), {}, {}, {}, light};
    }
    list.add(look(nullptr), std::span(fanTriangles).first(static_cast<std::size_t>(corners) * 3));
}

Bounds Trail::bounds() const {
    Bounds all;
    const float widest = along(m_widthOverLife, 0);
    for (const Point& point : m_way) {
        all.include(point.at - widest);
        all.include(point.at + widest);
    }
    return all;
}

void Trail::enable() {
    Renderer::enable();
    m_way.clear();
    m_way.reserve(longestWay);
}

void Trail::frame() {
    // Age is a part of the life: 0 is new, and at 1 a point is dropped.
    const float older = static_cast<float>(scene().clock().frame()) / m_life;
    for (Point& point : m_way) point.age += older;
    std::erase_if(m_way, [](const Point& point) { return point.age >= 1; });
    const glm::vec3 here = object().position();
    // An object that stands still adds no points, while the old ones go on ageing, so its trail
    // runs out.
    if (!m_way.empty() && glm::distance(m_way.back().at, here) < 1e-3f) return;
    // New points go to the end, so the first is the oldest. Dropping it before adding keeps the
    // list within its reserved room.
    if (m_way.size() == longestWay) m_way.erase(m_way.begin());
    m_way.push_back({here, 0});
}

void Trail::draw(DrawList& list) {
    if (m_way.size() < 2) return;
    const TextureArea area = m_sprite ? m_sprite->area() : TextureArea();
    const float middle = (area.min.x + area.max.x) / 2;
    const std::span<Vertex> vertices = list.room(m_way.size() * 2);
    for (std::size_t i = 0; i < m_way.size(); ++i) {
        const Point& point = m_way[i];
        // From the point before to the point after, which smooths the bends. At both ends the
        // point itself stands in for the missing neighbour.
        const glm::vec3 ahead = m_way[std::min(i + 1, m_way.size() - 1)].at - m_way[i > 0 ? i - 1 : 0].at;
        // The way as the viewer sees it, so that the strip turns its flat side to him.
        const glm::vec2 way{glm::dot(ahead, list.right()), glm::dot(ahead, list.up())};
        // A way straight towards the viewer has no length on the screen; this avoids dividing by
        // zero.
        const float length = std::max(glm::length(way), 1e-6f);
        // A quarter turn from the way: moving right widens the strip up and down, by half the
        // width on each side.
        const glm::vec3 aside =
            (list.up() * way.x - list.right() * way.y) * (along(m_widthOverLife, point.age) / 2 / length);
        const VertexColour colour = vertexColour(along(m_colourOverLife, point.age, Colour(), mix));
        vertices[i * 2] = {point.at - aside, {}, {middle, area.min.y}, {}, colour};
        vertices[i * 2 + 1] = {point.at + aside, {}, {middle, area.max.y}, {}, colour};
    }
    // Two triangles between neighbouring points: 5 points use 24 indices.
    list.add(look(m_sprite ? m_sprite->texture().get() : nullptr),
        std::span(stripTriangles<longestWay>).first((m_way.size() - 1) * 6));
}
