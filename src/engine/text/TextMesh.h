#pragma once

#include "render/DrawList.h"
#include "text/GlyphAtlas.h"
#include "text/TextLayout.h"

// How strong the letters are, and what lies behind them. Lengths are in the units of the text.
struct TextInk {
    float weight = 0;  // by how much their strokes grow on each side
    float outline = 0;
    Colour outlineColour{0, 0, 0, 1};
    glm::vec2 shadow{0, 0};
    Colour shadowColour{0, 0, 0, 0.3f};
    friend bool operator==(const TextInk&, const TextInk&) = default;
    RECORD(TextInk, weight, outline, outlineColour, shadow, shadowColour)
};

// The triangles of one text. At rest its letters are drawn for exactly the points of the screen
// that they cover; while the text moves or grows, the letters that it has are carried along.
class TextMesh {
public:
    void change() { m_stale = true; }  // after the text, its layout or its ink has changed

    struct Shown {
        const ShapedText& text;
        const TextLayout& layout;
        const TextInk& ink;
        Colour colour;
        glm::mat4 place;   // into the world
        glm::vec2 screen;  // its size in points
        float atRest = 0;  // points for each unit once it stands still, as far as is known
        float alpha = 1;   // of the whole text
    };
    void draw(DrawList& list, const Look& look, GlyphAtlas& atlas, const Shown& shown);

private:
    struct Grid {  // leads from the text's units to points of the screen
        float scale = 0;
        glm::vec2 origin{0, 0};
        bool straight = false;  // upright and evenly scaled: letters can be set on whole points
    };
    static Grid gridOf(const glm::mat4& toClip, const glm::vec2& screen);
    void build(GlyphAtlas& atlas, const Shown& shown, const Grid& grid);
    void addLetters(GlyphAtlas& atlas, const Shown& shown, const Grid& grid, float fatter, glm::vec2 offset,
        const std::optional<Colour>& colour);

    std::vector<Vertex> m_vertices;
    Asset<Texture> m_texture;
    Grid m_last, m_built;
    int m_age = 0;
    bool m_stale = true;
};
