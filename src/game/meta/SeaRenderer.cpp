/*
 * Draws the water as a mesh of cells over the part of the sea plane that the screen shows, then
 * adds the crests as one quad each. `Seen` turns the screen's rim into distances along the water,
 * from which `draw` takes the range of cells. `fill` rebuilds the mesh when that range changes;
 * otherwise the kept corners are copied again. Mesh and crests both use `inShallows`, so they
 * agree on where the shallows lie.
 */
#include "meta/SeaRenderer.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace {

// Directions on the water: to the right and up, as one sees them.
constexpr glm::vec3 toTheRight{0.70711f, 0, -0.70711f}, up{1.41421f, 0, 1.41421f};

// Mixes two numbers into one between 0 and 1 that looks random. The same pair gives the same
// result, so a crest keeps its traits from frame to frame without being stored.
float chance(const glm::vec2& of) {
    glm::vec3 mixed = glm::fract(glm::vec3(of.x, of.y, of.x) * 0.1031f);
    mixed += glm::dot(mixed, glm::vec3(mixed.y, mixed.z, mixed.x) + 33.33f);
    return glm::fract((mixed.x + mixed.y) * mixed.z);
}

// Crests lie in rows, one in each cell of a row; the rows drift. There are small ones, and larger ones that
// are paler.
struct Crests {
    float size, strength;
    glm::vec2 from;
};
constexpr Crests kindsOfCrests[] = {{1.3f, 0.45f, {0, 0}}, {2.1f, 0.25f, {17, 0.6f}}};
constexpr float thick = 0.05f;  // half of a crest's thickness

}  // namespace

// What the screen shows of the water.
struct SeaRenderer::Seen {
    // Ignores w and takes the two directions as the screen's axes, so it needs an orthographic
    // camera. If the origin shows at clip x 0.5 and a unit to the right adds 0.1, `low.x` is -15
    // and `high.x` is 5.
    Seen(const DrawList& list, float height) : m_origin(0, height, 0) {
        const glm::mat4& toClip = list.worldToClip();
        const glm::vec2 middle = toClip * glm::vec4(m_origin, 1);
        const glm::vec2 unit(
            glm::vec4(toClip * glm::vec4(toTheRight, 0)).x, glm::vec4(toClip * glm::vec4(up, 0)).y);
        low = (-1.f - middle) / unit;
        high = (1.f - middle) / unit;
    }
    [[nodiscard]] glm::vec3 world(const glm::vec2& at) const {
        return m_origin + toTheRight * at.x + up * at.y;
    }
    glm::vec2 low, high;

private:
    glm::vec3 m_origin;
};

Bounds SeaRenderer::bounds() const {
    constexpr float far = 1'000;  // beyond all islands
    Bounds bounds;
    bounds.include(object().position() - glm::vec3(far, 0, far));
    bounds.include(object().position() + glm::vec3(far, 0, far));
    return bounds;
}

void SeaRenderer::draw(DrawList& list) {
    const Seen seen(list, object().position().y);
    // Rounded outwards, so that the mesh reaches past the rim: -15.3 to 5.2 across becomes cells
    // -16 to 6.
    const glm::ivec2 first = glm::floor(seen.low / cell), end = glm::ceil(seen.high / cell);
    if (first != m_water.first || end != m_water.end) {
        m_water.first = first;
        m_water.end = end;
        fill(m_water, seen);
    }
    Texture* const shallows = m_shallows ? m_shallows->texture().get() : nullptr;
    std::ranges::copy(m_water.corners, list.room(m_water.corners.size()).begin());
    const std::pair<const Material*, const std::vector<std::uint16_t>&> parts[] = {
        {sharedMaterial().get(), m_water.open}, {m_edge.get(), m_water.edge}};
    for (const auto& [material, triangles] : parts)
        if (!triangles.empty()) list.add({material, shallows, &values()}, triangles);
    drawCrests(list, seen);
}

// The edge where two seas meet has triangles of its own: only there the shader works out the colour of
// each point.
void SeaRenderer::fill(Water& water, const Seen& seen) const {
    constexpr float sways = 1.6f;  // how far the edge may lie from its circle, plus half a cell
    static const ValueName otherSea = "_Other";
    const ShaderValue* const value = values().find(otherSea);
    const auto* const other = value ? std::get_if<glm::vec4>(value) : nullptr;
    const int wide = water.end.x - water.first.x + 1;
    water.corners.clear();
    water.open.clear();
    water.edge.clear();
    for (int y = water.first.y; y <= water.end.y; ++y)
        for (int x = water.first.x; x <= water.end.x; ++x) {
            const glm::vec2 at = glm::vec2(x, y) * cell;
            const auto corner = static_cast<int>(water.corners.size());
            // Corners over land and at the far rim are stored too, since triangles find theirs by
            // counting: the one above is `wide` further on.
            water.corners.push_back({.position = seen.world(at), .uv = inShallows(at)});
            if (x == water.end.x || y == water.end.y) continue;
            // Needs `m_land` sorted by row. `end` is outside the run: first 3 and end 5 hide cells
            // 3 and 4.
            const auto row = std::ranges::equal_range(m_land, y, {}, &Land::row);
            if (std::ranges::any_of(row, [x](const Land& run) { return x >= run.first && x < run.end; }))
                continue;
            const glm::vec3 middle = seen.world(at + 0.5f * cell);
            // `_Other` is a circle: x and y hold its centre in the world's x and z, z its radius.
            // With a radius of 20, cells whose middle is between 18.4 and 21.6 away belong to the
            // edge.
            const bool meets =
                other && std::abs(glm::distance({middle.x, middle.z}, glm::vec2(*other)) - other->z) < sways;
            for (const int next : {0, wide, wide + 1, 0, wide + 1, 1})
                (meets ? water.edge : water.open).push_back(static_cast<std::uint16_t>(corner + next));
        }
}

// Where a place lies in the picture of the shallows.
glm::vec2 SeaRenderer::inShallows(const glm::vec2& at) const {
    constexpr float higher = 0.86603f;  // how far up the screen a place moves when it lies higher by 1
    if (!m_shallows) return {0, 0};
    const glm::vec2 from = at + glm::vec2(0, higher * object().position().y);
    const TextureArea& area = m_shallows->area();
    // At height 0, place 0, 0 falls on the pivot. With a size of 40 and a pivot of 0.5, x = 10
    // lies 0.75 of the way across the area.
    return glm::mix(area.min, area.max, from / m_shallows->size() + m_shallows->pivot());
}

void SeaRenderer::drawCrests(DrawList& list, const Seen& seen) const {
    static const ValueName clock = "_IslandsMap_ShaderTime";
    const ShaderValue* const value = scene().shared<Visuals>().values.find(clock);
    const auto* const times = value ? std::get_if<glm::vec4>(value) : nullptr;
    const float time = times ? times->y : 0;
    Texture* const shallows = m_shallows ? m_shallows->texture().get() : nullptr;
    for (const auto& [size, strength, from] : kindsOfCrests) {
        const glm::vec2 low = seen.low + from, high = seen.high + from;
        for (float row = std::floor(low.y / size); row * size < high.y; ++row) {
            // A fixed shift keeps the rows from lining up; the second term moves each at its own
            // speed. `at` subtracts the drift, so a growing one carries the row to the left.
            const float drift = chance({row, size}) * 40 + time * glm::mix(-0.12f, 0.2f, chance({row, 7}));
            const float wide = size * 4;
            for (float column = std::floor((low.x + drift) / wide); column * wide < high.x + drift;
                 ++column) {
                const glm::vec2 own(chance({column, row}), chance({row, column + 3}));
                // Only the positive half of the wave is drawn: a crest fades in and out, then is
                // gone for as long.
                const float shown = std::sin(time * glm::mix(0.4f, 0.8f, own.y) + own.x * 40);
                if (shown <= 0) continue;
                const glm::vec2 at((column + 0.5f) * wide - drift, (row + 0.3f + 0.4f * own.x) * size);
                // At most 1.1 times `size` to each side, while half a cell is 2 times `size`:
                // neighbours in a row don't touch.
                const float reach = size * glm::mix(0.3f, 1.1f, own.y);
                const glm::vec2 half(reach + thick, thick);
                const VertexColour colour = vertexColour({0.9f, 1, 0.98f, strength * shown});
                const std::span<Vertex> corners = list.room(4);
                for (std::size_t i = 0; i < 4; ++i) {
                    const glm::vec2 corner = half * glm::vec2(i > 1 ? 1 : -1, i % 3 ? 1 : -1);
                    const glm::vec2 place = at - from + corner;
                    corners[i] = {seen.world(place), {inShallows(place), 0}, corner, {reach, thick}, colour};
                }
                list.add({m_crests.get(), shallows}, quadTriangles(1));
            }
        }
    }
}
