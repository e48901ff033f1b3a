#include "text/GlyphAtlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>

namespace {

constexpr int smallestSide = 1024, largestSide = 4096;
// Empty points around each glyph, for when it is drawn between the points of the screen.
constexpr int rim = 1;

FT_F26Dot6 fixed(float points) { return static_cast<FT_F26Dot6>(std::lround(points * 64)); }

struct GlyphFree {
    void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};
using GlyphPicture = std::unique_ptr<FT_GlyphRec_, GlyphFree>;

void fatten(GlyphPicture& glyph, FT_Library library, float by) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(library, &stroker)) return;
    FT_Stroker_Set(stroker, fixed(by), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph whole = glyph.release();
    FT_Glyph_StrokeBorder(&whole, stroker, false, true);
    glyph.reset(whole);
    FT_Stroker_Done(stroker);
}

// None for a blank.
GlyphPicture drawGlyph(const Typeface& typeface, const GlyphAtlas::Wanted& wanted) {
    const FT_Face face = typeface.face();
    FT_Set_Char_Size(face, 0, fixed(wanted.size), 72, 72);
    FT_Glyph loaded = nullptr;
    if (FT_Load_Glyph(face, wanted.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &loaded))
        return nullptr;
    GlyphPicture glyph(loaded);
    if (wanted.fatter > 0) fatten(glyph, face->glyph->library, wanted.fatter);
    FT_Vector shift{fixed(wanted.shift), 0};
    FT_Glyph picture = glyph.release();
    const bool failed = FT_Glyph_To_Bitmap(&picture, FT_RENDER_MODE_NORMAL, &shift, true) != 0;
    glyph.reset(picture);
    return failed ? nullptr : std::move(glyph);
}

}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::find(const Typeface& face, const Wanted& wanted) {
    if (!m_texture || m_context != gl.context) beginAnew();
    const auto part = [](float value, int bits) {  // in quarters
        return std::min(static_cast<std::uint64_t>(std::lround(value * 4)), (std::uint64_t{1} << bits) - 1);
    };
    const std::uint64_t key = static_cast<std::uint64_t>(face.number()) << 48 |
                              static_cast<std::uint64_t>(wanted.index & 0xffff) << 32 |
                              part(wanted.size, 12) << 16 | part(wanted.fatter, 10) << 4 |
                              part(wanted.shift, 2);
    if (const auto found = m_glyphs.find(key); found != m_glyphs.end()) return found->second;
    const Glyph drawn = draw(face, wanted);  // may begin anew
    return m_glyphs[key] = drawn;
}

void GlyphAtlas::beginAnew() {
    m_side = std::clamp(m_side * 2, smallestSide, largestSide);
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
    if (!glyph) return {};
    const auto* picture = reinterpret_cast<const FT_BitmapGlyphRec*>(glyph.get());
    const FT_Bitmap& bitmap = picture->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    if (width == 0 || height == 0) return {};

    const glm::ivec2 outer{width + 2 * rim, height + 2 * rim};
    std::optional<glm::ivec2> at = place(outer.x, outer.y);
    if (!at) {
        beginAnew();
        at = place(outer.x, outer.y);
    }
    if (!at) return {};
    std::vector<std::uint8_t> strengths;
    strengths.reserve(static_cast<std::size_t>(width * height));
    for (int row = 0; row < height; ++row) {
        const std::uint8_t* first = bitmap.buffer + row * bitmap.pitch;
        strengths.insert(strengths.end(), first, first + width);
    }
    m_texture->setPart(at->x + rim, at->y + rim, width, height, strengths);

    const auto side = static_cast<float>(m_side);
    return {{picture->left - rim, picture->top - height - rim}, outer, glm::vec2(*at) / side,
        glm::vec2(*at + outer) / side};
}
