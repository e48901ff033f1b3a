/*
 * Turns a laid-out text into textured quads and keeps them between frames. draw() compares the
 * text's grid on the screen with that of the last frame and with the one the quads were built for,
 * builds them anew if they no longer serve, and hands them to the draw list. The vertices stay in
 * the text's units.
 */
#include "text/TextMesh.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace {

// A quad has four corners, so one call of list.add gets at most 16384 quads, or 65536 vertices.
constexpr std::size_t mostQuads = 65536 / 4;

// The number of places within a point of the screen at which a letter may begin. Large letters need fewer.
float stepsFor(float size) { return size < 40 ? 4 : 2; }

// Changes when the letters' texture has begun anew, or was lost with its context: both numbers only grow.
int ageOf(const GlyphAtlas& atlas) { return atlas.age() + static_cast<int>(gl.context); }

}  // namespace

TextMesh::Grid TextMesh::gridOf(const glm::mat4& toClip, const glm::vec2& screen) {
    const glm::vec2 right = glm::vec2(toClip[0]) * screen * 0.5f, up = glm::vec2(toClip[1]) * screen * 0.5f;
    Grid grid;
    grid.scale = std::max(glm::length(right), glm::length(up));
    // Clip space runs from -1 to 1: on a screen 1920 points wide a clip x of 0 becomes (0 + 1) *
    // 1920 / 2 = 960.
    grid.origin = (glm::vec2(toClip[3]) + 1.f) * screen * 0.5f;
    const float slack = grid.scale * 1e-3f;
    grid.straight = std::abs(right.x - grid.scale) < slack && std::abs(up.y - grid.scale) < slack &&
                    std::abs(right.y) < slack && std::abs(up.x) < slack;
    return grid;
}

void TextMesh::draw(DrawList& list, const Look& look, GlyphAtlas& atlas, const Shown& shown) {
    if (!shown.text.font()) return;
    const Grid grid = gridOf(list.worldToClip() * shown.place, shown.screen);
    // addLetters() divides by the scale, so 0 must not get that far.
    if (grid.scale <= 0 || shown.alpha <= 0) return;
    const auto same = [](const Grid& a, const Grid& b) {
        return std::abs(a.scale - b.scale) <= a.scale * 1e-4f && glm::distance(a.origin, b.origin) < 0.02f;
    };
    // A text rests when two draws in a row find it at the same place. The first draw compares with
    // an empty grid and so counts as moving.
    const bool rests = same(grid, m_last);
    m_last = grid;
    // A moving text keeps its letters, unless they have become far too small.
    if (m_stale || m_age != ageOf(atlas) || (rests && !same(grid, m_built)) ||
        grid.scale > m_built.scale * 1.5f) {
        Grid wanted = grid;
        // A moving text is built at no less than its resting scale, if that is known: one that
        // grows from 0.2 to 1 gets letters for 1 at once.
        if (!rests) {
            wanted.straight = false;
            wanted.scale = std::max(grid.scale, shown.atRest);
        }
        do {
            // The age is read before building. If the texture begins anew halfway, the uv of the
            // letters added so far are void, and all are built again.
            m_age = ageOf(atlas);
            build(atlas, shown, wanted);
        } while (m_age != ageOf(atlas));  // the letters' texture was full and has begun anew
        m_texture = atlas.texture();
        m_built = wanted;
        m_stale = false;
    }
    Look drawn = look;
    drawn.texture = m_texture.get();
    for (std::size_t first = 0; first < m_vertices.size(); first += mostQuads * 4) {
        const std::size_t count = std::min(m_vertices.size() - first, mostQuads * 4);
        list.add(drawn, {m_vertices.data() + first, count}, quadTriangles(count / 4), shown.place,
            Colour{1, 1, 1, shown.alpha});
    }
}

void TextMesh::build(GlyphAtlas& atlas, const Shown& shown, const Grid& grid) {
    m_vertices.clear();
    const TextInk& ink = shown.ink;
    const float wide = ink.weight + ink.outline;
    if (ink.shadow != glm::vec2(0, 0)) addLetters(atlas, shown, grid, wide, ink.shadow, ink.shadowColour);
    if (ink.outline > 0) addLetters(atlas, shown, grid, wide, {0, 0}, ink.outlineColour);
    addLetters(atlas, shown, grid, ink.weight, {0, 0}, std::nullopt);
}

void TextMesh::addLetters(GlyphAtlas& atlas, const Shown& shown, const Grid& grid, float fatter,
    glm::vec2 offset, const std::optional<Colour>& colour) {
    const Font& font = *shown.text.font();
    const float size = shown.layout.size;
    // Letters beyond the largest size are drawn in that size and stretched.
    const float points = std::min(size * grid.scale, GlyphAtlas::largest);
    // Size 40 at scale 2 gives 80 points, if the atlas allows them, and a unit of 0.5. Ink that is
    // 3 units fatter is then 6 points fatter for the atlas.
    const float unit = size / points;  // a point of the drawn letters, in units of the text
    const float steps = stepsFor(points);
    const bool onPoints = grid.straight && points < GlyphAtlas::largest;

    // `pen` is a copy, so rounding moves this letter alone and doesn't add up along the line.
    const auto addLetter = [&](const ShapedText::Glyph& letter, glm::vec2 pen, VertexColour tint) {
        pen += letter.at * size + offset;
        float shift = 0;
        if (onPoints) {
            glm::vec2 at = pen * grid.scale + grid.origin;
            // With 4 steps an x of 10.3 becomes 10.25: the quad is placed from 10, and the atlas
            // is asked for the letter shifted by 0.25.
            at = {std::round(at.x * steps) / steps, std::round(at.y)};
            shift = at.x - std::floor(at.x);
            at.x = std::floor(at.x);
            pen = (at - grid.origin) / grid.scale;
        }
        const GlyphAtlas::Glyph& glyph =
            atlas.find(font.face(letter.face), {letter.index, points, fatter / unit, shift});
        // A letter without a picture needs no quad; addCluster still moves the pen past it.
        if (glyph.size.x <= 0) return;
        const glm::vec2 low = pen + glyph.at * unit, high = low + glyph.size * unit;
        const auto add = [&](float x, float y, float u, float v) {
            Vertex& vertex = m_vertices.emplace_back();
            vertex.position = {x, y, 0};
            vertex.uv = {u, v};
            vertex.colour = tint;
        };
        add(low.x, low.y, glyph.uvMin.x, glyph.uvMin.y);
        add(low.x, high.y, glyph.uvMin.x, glyph.uvMax.y);
        add(high.x, high.y, glyph.uvMax.x, glyph.uvMax.y);
        add(high.x, low.y, glyph.uvMax.x, glyph.uvMin.y);
    };
    for (const TextLayout::Line& line : shown.layout.lines) {
        glm::vec2 pen = line.at;
        const auto addCluster = [&](const ShapedText::Cluster& cluster) {
            const VertexColour tint =
                vertexColour(colour ? *colour : shown.text.colour(cluster, shown.colour));
            for (const ShapedText::Glyph& letter : shown.text.glyphs(cluster)) addLetter(letter, pen, tint);
            pen.x += cluster.advance * size;
        };
        for (std::uint32_t i = line.first; i < line.end; ++i) addCluster(shown.text.clusters()[i]);
        if (line.dots) addCluster(shown.text.dots());
    }
}
