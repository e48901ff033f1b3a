#pragma once

#include "render/Texture.h"
#include "text/Font.h"

#include <unordered_map>

// Glyphs, drawn once for each size that the screen shows, all in one texture: a page of text is one
// draw call. When the texture is full, a larger one begins anew; whoever keeps places in it looks
// at `age` for that.
class GlyphAtlas {
public:
    struct Wanted {
        std::uint32_t index;
        float size;        // of the letters, in points of the screen
        float fatter = 0;  // on each side, in points
        float shift = 0;   // to the right, a part of a point
    };
    struct Glyph {
        // In points; `at` leads from where the glyph stands to its lower left corner, y up.
        glm::vec2 at{0, 0}, size{0, 0};
        glm::vec2 uvMin{0, 0}, uvMax{0, 0};
    };
    const Glyph& find(const Typeface& face, const Wanted& wanted);

    [[nodiscard]] const Asset<Texture>& texture() const { return m_texture; }
    [[nodiscard]] int age() const { return m_age; }

    static constexpr float largest = 160;  // larger letters are drawn with these, stretched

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
