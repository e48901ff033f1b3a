#include "meta/SeaRenderer.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace {

// Places on the water, to the right and up as one sees them.
constexpr glm::vec3 toTheRight{0.70711f, 0, -0.70711f}, up{1.41421f, 0, 1.41421f};

float chance(const glm::vec2& of) {
    glm::vec3 mixed = glm::fract(glm::vec3(of.x, of.y, of.x) * 0.1031f);
    mixed += glm::dot(mixed, glm::vec3(mixed.y, mixed.z, mixed.x) + 33.33f);
    return glm::fract((mixed.x + mixed.y) * mixed.z);
}

// Crests lie in rows, one in each cell of a row; the rows drift. There are small ones, and larger ones that are paler.
struct Crests {
    float size, strength;
    glm::vec2 from;
};
constexpr Crests kindsOfCrests[] = {{1.3f, 0.45f, {0, 0}}, {2.1f, 0.25f, {17, 0.6f}}};
constexpr float thick = 0.05f;  // half of a crest

}  // namespace

// What the screen shows of the water.
struct SeaRenderer::Seen {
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
    drawWater(list, seen);
    drawCrests(list, seen);
}

// The mesh lies still in the world, so that nothing swims when the camera moves. Only where two seas meet each point is
// reckoned.
void SeaRenderer::drawWater(DrawList& list, const Seen& seen) {
    constexpr float sways = 1.6f;  // how far the edge may lie from its circle, and half a cell
    static const ValueName otherSea = "_Other";
    const ShaderValue* const value = values().find(otherSea);
    const auto* const other = value ? std::get_if<glm::vec4>(value) : nullptr;
    const glm::ivec2 first = glm::floor(seen.low / cell), end = glm::ceil(seen.high / cell);
    for (int y = first.y; y < end.y; ++y) {
        const auto runs = std::ranges::equal_range(m_land, y, {}, &Land::row);
        enum class Cell { land, water, edge };
        const auto kindOf = [&](int x) {
            if (std::ranges::any_of(runs, [x](const Land& run) { return x >= run.first && x < run.end; }))
                return Cell::land;
            const glm::vec3 at = seen.world((glm::vec2(x, y) + 0.5f) * cell);
            return other && std::abs(glm::distance({at.x, at.z}, glm::vec2(*other)) - other->z) < sways
                       ? Cell::edge
                       : Cell::water;
        };
        for (int x = first.x, from = x; x < end.x; from = x) {
            const Cell kind = kindOf(x);
            do ++x;
            while (x < end.x && kindOf(x) == kind);
            if (kind == Cell::land) continue;
            const auto cells = static_cast<std::size_t>(x - from);
            const std::span<Vertex> corners = list.room(cells * 4);
            for (std::size_t i = 0; i < corners.size(); ++i) {
                const glm::vec2 corner(from + static_cast<int>(i / 4 + (i % 4 > 1)), y + (i % 4 % 3 > 0));
                corners[i] = {.position = seen.world(corner * cell)};
            }
            list.add({kind == Cell::edge ? m_edge.get() : sharedMaterial().get(), nullptr, &values()},
                quadTriangles(cells));
        }
    }
}

void SeaRenderer::drawCrests(DrawList& list, const Seen& seen) const {
    static const ValueName clock = "_IslandsMap_ShaderTime";
    const ShaderValue* const value = scene().shared<Visuals>().values.find(clock);
    const auto* const times = value ? std::get_if<glm::vec4>(value) : nullptr;
    const float time = times ? times->y : 0;
    for (const auto& [size, strength, from] : kindsOfCrests) {
        const glm::vec2 low = seen.low + from, high = seen.high + from;
        for (float row = std::floor(low.y / size); row * size < high.y; ++row) {
            const float drift = chance({row, size}) * 40 + time * glm::mix(-0.12f, 0.2f, chance({row, 7}));
            const float wide = size * 4;
            for (float column = std::floor((low.x + drift) / wide); column * wide < high.x + drift;
                 ++column) {
                const glm::vec2 own(chance({column, row}), chance({row, column + 3}));
                const float shown = std::sin(time * glm::mix(0.4f, 0.8f, own.y) + own.x * 40);
                if (shown <= 0) continue;
                const glm::vec2 at((column + 0.5f) * wide - drift, (row + 0.3f + 0.4f * own.x) * size);
                const float reach = size * glm::mix(0.3f, 1.1f, own.y);
                const glm::vec2 half(reach + thick, thick);
                const VertexColour colour = vertexColour({0.9f, 1, 0.98f, strength * shown});
                const std::span<Vertex> corners = list.room(4);
                for (std::size_t i = 0; i < 4; ++i) {
                    const glm::vec2 corner = half * glm::vec2(i > 1 ? 1 : -1, i % 3 ? 1 : -1);
                    corners[i] = {seen.world(at - from + corner), {}, corner, {reach, thick}, colour};
                }
                list.add({.material = m_crests.get()}, quadTriangles(1));
            }
        }
    }
}
