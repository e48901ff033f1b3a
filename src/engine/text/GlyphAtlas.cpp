#include "text/GlyphAtlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>

namespace {

constexpr int smallestSide = 1024, largestSide = 4096;
// Empty points around each glyph, for when it is drawn between the points of the screen.
constexpr int rim = 1;

FT_F26Dot6 fixed(float points) { return static_cast<FT_F26Dot6>(std::lround(points * 64)); }

struct GlyphPicture {
    int left = 0, top = 0;  // from the place of the glyph to its upper left corner, y up
    int width = 0, height = 0;
    std::vector<std::uint8_t> strengths = {};  // from the top row down
};

// Draws a part of a round brush, with which glyphs are made fatter, onto the next points of a row. A part has
// `atOnce` points, which the processor can handle in one step.
constexpr int atOnce = 8;
void raise(std::int16_t* __restrict points, const std::int16_t* __restrict brush, std::int16_t strength) {
    for (int i = 0; i < atOnce; ++i)
        points[i] = std::max(points[i], static_cast<std::int16_t>(brush[i] + strength));
}

// Makes a glyph fatter by drawing a round brush at each point of its edge. The edge may run through the
// middle of a point; the point's strength tells where.
GlyphPicture fattened(const GlyphPicture& thin, float by) {
    const int reach = static_cast<int>(std::ceil(by)) + 1;
    const int brushWidth = (2 * reach + atOnce) / atOnce * atOnce;  // the brush is empty at its right end
    std::vector<std::int16_t> brush;
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x < brushWidth - reach; ++x)
            brush.push_back(static_cast<std::int16_t>(
                std::lround(255 * (by - std::hypot(static_cast<float>(x), static_cast<float>(y))))));

    GlyphPicture fat{thin.left - reach, thin.top + reach, thin.width + 2 * reach, thin.height + 2 * reach};
    const int rowWidth = thin.width + brushWidth;
    std::vector<std::int16_t> points(static_cast<std::size_t>(rowWidth * fat.height));
    const auto at = [&](int x, int y) {
        return x < 0 || y < 0 || x >= thin.width || y >= thin.height
                   ? 0
                   : thin.strengths[static_cast<std::size_t>(y * thin.width + x)];
    };
    for (int y = 0; y < thin.height; ++y)
        for (int x = 0; x < thin.width; ++x) {
            const int strength = at(x, y);
            if (strength == 0) continue;
            std::int16_t* to = &points[static_cast<std::size_t>(y * rowWidth + x)];
            if (std::min({strength, at(x - 1, y), at(x + 1, y), at(x, y - 1), at(x, y + 1)}) == 255) {
                to[reach * rowWidth + reach] = 255;
                continue;
            }
            for (const std::int16_t* row = brush.data(); row != brush.data() + brush.size();
                 row += brushWidth, to += rowWidth)
                for (int i = 0; i < brushWidth; i += atOnce)
                    raise(to + i, row + i, static_cast<std::int16_t>(strength));
        }
    for (int y = 0; y < fat.height; ++y)
        for (int x = 0; x < fat.width; ++x)
            fat.strengths.push_back(static_cast<std::uint8_t>(
                std::min<int>(points[static_cast<std::size_t>(y * rowWidth + x)], 255)));
    return fat;
}

// Draws a glyph. A blank gives an empty picture.
GlyphPicture drawGlyph(const Typeface& typeface, const GlyphAtlas::Wanted& wanted) {
    const FT_Face face = typeface.face();
    FT_Set_Char_Size(face, 0, fixed(wanted.size), 72, 72);
    if (FT_Load_Glyph(face, wanted.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
    const FT_GlyphSlot glyph = face->glyph;
    FT_Outline_Translate(&glyph->outline, fixed(wanted.shift), 0);
    if (FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL)) return {};

    const FT_Bitmap& bitmap = glyph->bitmap;
    GlyphPicture picture{
        glyph->bitmap_left, glyph->bitmap_top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    for (int row = 0; row < picture.height; ++row) {
        const std::uint8_t* first = bitmap.buffer + row * bitmap.pitch;
        picture.strengths.insert(picture.strengths.end(), first, first + picture.width);
    }
    return wanted.fatter > 0 && !picture.strengths.empty() ? fattened(picture, wanted.fatter) : picture;
}

}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::find(const Typeface& face, const Wanted& wanted) {
    if (!m_texture || m_context != gl.context) beginAnew(std::max(m_side, smallestSide));
    const auto part = [](float value, int bits) {  // `value` in quarters, limited to so many bits
        return std::min(static_cast<std::uint64_t>(std::lround(value * 4)), (std::uint64_t{1} << bits) - 1);
    };
    const std::uint64_t key = static_cast<std::uint64_t>(face.number()) << 48 |
                              static_cast<std::uint64_t>(wanted.index & 0xffff) << 32 |
                              part(wanted.size, 12) << 16 | part(wanted.fatter, 10) << 4 |
                              part(wanted.shift, 2);
    if (const auto found = m_glyphs.find(key); found != m_glyphs.end()) return found->second;
    const Glyph drawn = draw(face, wanted);  // this may begin a new texture
    return m_glyphs[key] = drawn;
}

void GlyphAtlas::beginAnew(int side) {
    m_side = side;
    m_texture = Texture::ofStrengths(m_side, m_side);
    m_context = gl.context;
    m_shelves.clear();
    m_glyphs.clear();
    ++m_age;
}

std::optional<glm::ivec2> GlyphAtlas::place(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : m_shelves)
        if (shelf.height >= height && shelf.used + width <= m_side && (!best || shelf.height < best->height))
            best = &shelf;
    const int top = m_shelves.empty() ? 0 : m_shelves.back().y + m_shelves.back().height;
    const int rounded = (height + 3) / 4 * 4;
    if ((!best || best->height > rounded + height / 4) && top + rounded <= m_side)
        best = &m_shelves.emplace_back(Shelf{top, rounded, 0});
    if (!best) return std::nullopt;
    const glm::ivec2 at{best->used, best->y};
    best->used += width;
    return at;
}

GlyphAtlas::Glyph GlyphAtlas::draw(const Typeface& face, const Wanted& wanted) {
    const GlyphPicture glyph = drawGlyph(face, wanted);
    if (glyph.strengths.empty()) return {};
    const glm::ivec2 outer{glyph.width + 2 * rim, glyph.height + 2 * rim};
    std::optional<glm::ivec2> at = place(outer.x, outer.y);
    if (!at) {
        beginAnew(std::min(m_side * 2, largestSide));
        at = place(outer.x, outer.y);
    }
    if (!at) return {};
    m_texture->setPart(at->x + rim, at->y + rim, glyph.width, glyph.height, glyph.strengths);

    const auto side = static_cast<float>(m_side);
    return {{glyph.left - rim, glyph.top - glyph.height - rim}, outer, glm::vec2(*at) / side,
        glm::vec2(*at + outer) / side};
}
