/*
 * Gathers triangles into few draw calls while keeping what lies in front in front. `begin` clears
 * the last frame's lists; then `room` hands out vertices and `add` tests them against the screen
 * and clip, settles their look and lets `callFor` pick a call. Each addition is kept as a piece,
 * linked to the one before it in the same call. `orderIndices` comes after the last addition and
 * must run once, since it changes the meaning of `Call::indices`. Only then can `sameAs` compare
 * two lists.
 */
#include "render/DrawList.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cstring>

namespace {

// New triangles join an earlier draw call if possible. The search for one tries this many calls, and compares
// this many pieces of each. Beyond that, a new call is cheaper than the search.
constexpr std::size_t farthestBack = 12;
constexpr int mostCompared = 64;

// Room for the vertices of a usual frame. When a frame has more, the list grows while it is being filled, and
// all vertices are copied.
constexpr std::size_t usualVertices = 1 << 14;

// 255 leaves a part as it is: (255 * 128 + 127) / 255 is 128. The 127 rounds to the nearest.
VertexColour times(VertexColour a, VertexColour b) {
    const auto part = [](unsigned x, unsigned y) { return static_cast<std::uint8_t>((x * y + 127) / 255); };
    return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

// Two values that are both absent count as the same; one absent and one present do not.
bool sameValue(const ShaderValue* a, const ShaderValue* b) { return a == b || (a && b && *a == *b); }

}  // namespace

void DrawList::begin(
    Shader& plain, const ShaderValues& global, const glm::mat4& worldToClip, const glm::vec2& screen) {
    m_screen = screen;
    m_plain = &plain;
    m_global = &global;
    m_worldToClip = worldToClip;
    // The first two rows tell in which direction of the world x and y of the screen grow.
    // Normalizing takes out the zoom and the shape of the screen.
    const glm::mat4 rows = glm::transpose(worldToClip);
    m_right = glm::normalize(glm::vec3(rows[0]));
    m_up = glm::normalize(glm::vec3(rows[1]));
    endClipsAndTint();
    m_indices.clear();
    m_pieces.clear();
    m_calls.clear();
    m_values.clear();
    m_textures.clear();
    m_vertices.reserve(usualVertices);
    m_used = 0;
}

void DrawList::endClipsAndTint() {
    m_clips.clear();
    m_tint = {};
}

void DrawList::add(const Look& look, std::span<const Vertex> vertices,
    std::span<const std::uint16_t> triangles, const glm::mat4& place, const Colour& tint) {
    const std::span<Vertex> placed = room(vertices.size());
    const VertexColour tintBytes = vertexColour(tint * m_tint);
    const glm::mat3 turn(place);
    for (std::size_t i = 0; i < placed.size(); ++i) {
        placed[i] = vertices[i];
        placed[i].position = turn * vertices[i].position + glm::vec3(place[3]);
        placed[i].normal = turn * vertices[i].normal;
    }
    if (tintBytes != VertexColour())
        for (Vertex& vertex : placed) vertex.colour = times(vertex.colour, tintBytes);
    add(look, triangles);
}

// The span holds until the next call, since growing may move all vertices. The `add` without a
// `place` uses just the latest room, so each room needs its own `add` before the next one is asked
// for.
std::span<Vertex> DrawList::room(std::size_t vertices) {
    m_roomFrom = m_used;
    m_used += vertices;
    if (m_used > m_vertices.size()) m_vertices.resize(m_used);
    return {m_vertices.data() + m_roomFrom, vertices};
}

// The indices count from the start of the latest room. What is off the screen or clipped away
// gives its room back, and the next call of `room` hands out the same vertices again.
void DrawList::add(const Look& wanted, std::span<const std::uint16_t> triangles) {
    const std::span<Vertex> vertices(m_vertices.data() + m_roomFrom, m_used - m_roomFrom);
    const Area area = areaOf(vertices);
    const Area inside = m_clips.empty() ? Area() : m_clips.back();
    if (triangles.empty() || !area.meets(inside)) {
        m_used = m_roomFrom;
        return;
    }
    Look look = wanted;
    // An empty set means the same as none. As null it passes the quick comparison of pointers in
    // `sameLook`.
    if (look.own && look.own->empty()) look.own = nullptr;
    static const ValueName mainTexture = "_MainTex";
    // The texture is settled before a call is looked for, because calls are compared by it. `find`
    // asks the look's own values first, then the material, then the global ones.
    if (!look.texture)
        if (const ShaderValue* value = find(look, mainTexture))
            if (const auto* texture = std::get_if<Asset<Texture>>(value)) look.texture = texture->get();
    Shader* shader = look.material ? look.material->shader.get() : nullptr;
    if (!shader) shader = m_plain;
    if (!shader->eachValues().empty()) writeEachValues(*shader, look, vertices);

    // What lies wholly inside its clip needs no clipping and gets the whole screen instead. So
    // pictures from different clipped groups can still share a call.
    const std::uint32_t call = callFor(*shader, look, inside.holds(area) ? Area() : inside, area);
    const auto firstIndex = static_cast<std::uint32_t>(m_indices.size());
    const auto firstVertex = static_cast<std::uint32_t>(m_roomFrom);
    // From numbers within this room to numbers within the whole list, which may need more than 16
    // bits.
    for (const std::uint16_t index : triangles) m_indices.push_back(firstVertex + index);
    const auto count = static_cast<std::uint32_t>(triangles.size());
    m_calls[call].indices += count;
    // Each piece remembers the one before it in its call, so `covers` can walk back from the last
    // one; -1 ends the chain.
    m_pieces.push_back({area, call, firstIndex, count, m_calls[call].lastPiece});
    m_calls[call].lastPiece = static_cast<int>(m_pieces.size()) - 1;
}

const ShaderValue* DrawList::find(const Look& look, ValueName name) const {
    const ShaderValue* value = look.own ? look.own->find(name) : nullptr;
    if (!value && look.material) value = look.material->values.find(name);
    return value ? value : m_global->find(name);
}

// There is no division by w, so this is the place on the screen only where w is 1. Without
// vertices the box stays inside out, meets nothing, and `add` drops it.
DrawList::Area DrawList::areaOf(std::span<const Vertex> vertices) const {
    const glm::vec2 x = m_worldToClip[0], y = m_worldToClip[1], z = m_worldToClip[2], from = m_worldToClip[3];
    Area area{glm::vec2(std::numeric_limits<float>::max()), glm::vec2(std::numeric_limits<float>::lowest())};
    for (const Vertex& vertex : vertices) {
        const glm::vec3& at = vertex.position;
        const glm::vec2 seen = x * at.x + y * at.y + z * at.z + from;
        area.min = glm::min(area.min, seen);
        area.max = glm::max(area.max, seen);
    }
    return area;
}

// Puts the shader's values for each picture into the vertices, in the order of `eachValues`. The
// first three numbers replace the normal, the next two `uv2`, and the last two `uv`, which keeps
// its own content when no more than five are used. A value that isn't set as a vec4 takes its
// standard.
void DrawList::writeEachValues(const Shader& shader, const Look& look, std::span<Vertex> vertices) {
    std::array<float, Shader::eachRoom> numbers{};
    std::size_t place = 0;
    for (const Shader::Value& value : shader.eachValues()) {
        const ShaderValue* found = find(look, value.name);
        const auto* set = found ? std::get_if<glm::vec4>(found) : nullptr;
        // The number of the kind is one less than the count of its floats, hence `<=`.
        for (int i = 0; i <= static_cast<int>(value.kind); ++i)
            numbers[place++] = set ? (*set)[i] : value.standard[i];
    }
    for (Vertex& vertex : vertices) {
        vertex.normal = {numbers[0], numbers[1], numbers[2]};
        vertex.uv2 = {numbers[3], numbers[4]};
        if (place > 5) vertex.uv = {numbers[5], numbers[6]};
    }
}

// The cheap comparisons come first. Different materials can still share a call if every value that
// the shader reads is equal.
bool DrawList::sameLook(const Call& call, const Shader& shader, const Look& look, const Area& clip) const {
    if (call.shader != &shader || call.look.texture != look.texture || call.clip != clip) return false;
    if (call.look.material == look.material && call.look.own == look.own) return true;
    return std::ranges::all_of(shader.values(), [&](const Shader::Value& value) {
        return sameValue(find(call.look, value.name), find(look, value.name));
    });
}

// Whether something in this call may lie under the area. The box around the whole call rules out
// most cases quickly. After 64 pieces the answer is yes without looking further: that may cost a
// draw call, but never the right order.
bool DrawList::covers(const Call& call, const Area& area) const {
    if (!call.covered.meets(area)) return false;
    int left = mostCompared;
    for (int i = call.lastPiece; i >= 0; i = m_pieces[static_cast<std::size_t>(i)].before)
        if (left-- == 0 || m_pieces[static_cast<std::size_t>(i)].covered.meets(area)) return true;
    return false;
}

// Searches from the newest call back, through 12 at most: with 20 calls, from 19 down to 8.
// Joining a call means being drawn before all later ones, so the search ends at the first call
// with another look that covers the area.
std::uint32_t DrawList::callFor(Shader& shader, const Look& look, const Area& clip, const Area& area) {
    const std::size_t oldest = m_calls.size() > farthestBack ? m_calls.size() - farthestBack : 0;
    for (std::size_t i = m_calls.size(); i-- > oldest;) {
        Call& call = m_calls[i];
        if (sameLook(call, shader, look, clip)) {
            call.covered.min = glm::min(call.covered.min, area.min);
            call.covered.max = glm::max(call.covered.max, area.max);
            return static_cast<std::uint32_t>(i);
        }
        if (covers(call, area)) break;
    }
    // The count of indices and the last piece are filled in by `add`.
    m_calls.push_back({&shader, look, clip, area, 0, -1});
    return static_cast<std::uint32_t>(m_calls.size() - 1);
}

void DrawList::pushClip(const std::array<glm::vec3, 4>& corners) {
    std::array<Vertex, 4> points;
    for (std::size_t i = 0; i < 4; ++i) points[i].position = corners[i];
    const Area outer = m_clips.empty() ? Area() : m_clips.back();
    const Area own = areaOf(points);
    const glm::vec2 min = glm::max(own.min, outer.min);
    // Clips that don't overlap would give a maximum below the minimum. From 0.5 to 0.9 within -1
    // to 0.2 becomes 0.5 to 0.5, a box without width.
    m_clips.push_back({min, glm::max(glm::min(own.max, outer.max), min)});
}

// Calls with 6, 3 and 6 indices begin at 0, 6 and 9, and after copying their places stand at 6, 9
// and 15. Pieces are copied in the order they were added, so within a call the later ones stay on
// top.
void DrawList::orderIndices() {
    m_ordered.resize(m_indices.size());
    std::uint32_t next = 0;
    // Until here, `indices` of a call is the number of its indices. From here on it is the place where
    // they begin.
    for (Call& call : m_calls) next += std::exchange(call.indices, next);
    for (const Piece& piece : m_pieces) {
        std::uint32_t& to = m_calls[piece.call].indices;
        std::copy_n(m_indices.begin() + piece.firstIndex, piece.indices, m_ordered.begin() + to);
        to += piece.indices;
    }
    // Now `indices` of each call is the place where its indices end.
}

// Both lists must have been through `orderIndices`. The looks themselves aren't compared;
// `m_textures` and `m_values` stand for them. Only the vertices in use count, as those behind them
// are left from earlier frames.
bool DrawList::sameAs(const DrawList& other) const {
    const auto sameCall = [](const Call& a, const Call& b) {
        return a.shader == b.shader && a.clip == b.clip && a.indices == b.indices;
    };
    return m_used == other.m_used && m_worldToClip == other.m_worldToClip && m_textures == other.m_textures &&
           m_values == other.m_values && std::ranges::equal(m_calls, other.m_calls, sameCall) &&
           (m_used == 0 ||
               std::memcmp(m_vertices.data(), other.m_vertices.data(), m_used * sizeof(Vertex)) == 0) &&
           m_ordered == other.m_ordered;
}
