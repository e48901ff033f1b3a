#pragma once

#include "render/Texture.h"
#include "text/Font.h"

#include <unordered_map>

// Draws each glyph once for each size on the screen. All glyphs lie in one texture, so that a page of text is
// one draw call. When the texture is full, a new and larger one
// begins: all places in the old one are then wrong, and `age` changes.
class GlyphAtlas {
public:
    struct Wanted {
        std::uint32_t index;
        float size;        // the letter size in points of the screen
        float fatter = 0;  // by how much strokes grow on each side, in points
        float shift = 0;   // how far to the right the glyph begins within a point
    };
    struct Glyph {
        // The place and size of a glyph's picture, in points, y up. `at` is the lower left corner, measured
        // from the place where the glyph stands.
        glm::vec2 at{0, 0}, size{0, 0};
        glm::vec2 uvMin{0, 0}, uvMax{0, 0};
    };
    const Glyph& find(const Typeface& face, const Wanted& wanted);

    [[nodiscard]] const Asset<Texture>& texture() const { return m_texture; }
    [[nodiscard]] int age() const { return m_age; }

    static constexpr float largest = 160;  // larger letters are drawn in this size and stretched

private:
    struct Shelf {
        int y, height, used;
    };
    void beginAnew(int side);
    std::optional<glm::ivec2> place(int width, int height);
    Glyph draw(const Typeface& face, const Wanted& wanted);

    Asset<Texture> m_texture;
    int m_side = 0;
    int m_age = 0;
    unsigned m_context = 0;
    std::vector<Shelf> m_shelves;
    std::unordered_map<std::uint64_t, Glyph> m_glyphs;
};
