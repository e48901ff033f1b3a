#pragma once

#include "render/DrawList.h"
#include "text/GlyphAtlas.h"
#include "text/TextLayout.h"

// How bold the letters are, and their outline and shadow. Lengths are in the units of the text.
struct TextInk {
    float weight = 0;  // by how much their strokes grow on each side
    float outline = 0;
    Colour outlineColour{0, 0, 0, 1};
    glm::vec2 shadow{0, 0};
    Colour shadowColour{0, 0, 0, 0.3f};
    friend bool operator==(const TextInk&, const TextInk&) = default;
    RECORD(TextInk, weight, outline, outlineColour, shadow, shadowColour)
};

// The triangles of one text. While the text rests, its letters are drawn exactly for the points of the screen
// that they cover. While it moves or grows, the same letters are moved and scaled.
class TextMesh {
public:
    void change() { m_stale = true; }  // call it when the text, its layout or its ink has changed

    struct Shown {
        const ShapedText& text;
        const TextLayout& layout;
        const TextInk& ink;
        Colour colour;
        glm::mat4 place;   // from the text's units into the world
        glm::vec2 screen;  // size of the screen in points
        float atRest = 0;  // scale of the resting text, in points for each unit; 0: not known yet
        float alpha = 1;   // of the whole text
    };
    void draw(DrawList& list, const Look& look, GlyphAtlas& atlas, const Shown& shown);

private:
    struct Grid {  // turns the text's units into points of the screen
        float scale = 0;
        glm::vec2 origin{0, 0};
        bool straight = false;  // neither turned nor distorted, so that letters can begin at whole points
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
