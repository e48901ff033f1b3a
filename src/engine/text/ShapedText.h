#pragma once

#include "scene/Values.h"
#include "text/Font.h"

// A text as glyphs, before it is broken into lines. Made once for a text; any number of layouts use it.
// All lengths are for a letter size of 1.
class ShapedText {
public:
    enum class Marks { read, asText };  // whether "<color=#rrggbb>" .. "</color>" colours or is shown
    ShapedText() = default;
    ShapedText(Asset<Font> font, std::string_view text, Marks marks = Marks::read);

    struct Glyph {
        std::uint32_t index;
        std::uint32_t face;  // place in the font
        glm::vec2 at;        // from where its cluster begins
    };
    enum class Break : std::uint8_t { never, may, must };
    // What neither the caret nor a line break parts: mostly one character.
    struct Cluster {
        std::uint32_t character;  // place of its first one in `characters`
        std::uint32_t firstGlyph;
        std::uint32_t glyphCount = 0;
        float advance = 0;
        std::int16_t colour = -1;  // place in `colours`; -1: the text's own
        Break after = Break::never;
        bool blank = false;  // takes no room at the end of a line
    };

    [[nodiscard]] const Asset<Font>& font() const { return m_font; }
    [[nodiscard]] const std::u32string& characters() const { return m_characters; }  // without marks
    [[nodiscard]] const std::vector<Cluster>& clusters() const { return m_clusters; }
    [[nodiscard]] std::span<const Glyph> glyphs(const Cluster& cluster) const {
        return {m_glyphs.data() + cluster.firstGlyph, cluster.glyphCount};
    }
    [[nodiscard]] const Colour& colour(const Cluster& cluster, const Colour& own) const {
        return cluster.colour < 0 ? own : m_colours[static_cast<std::size_t>(cluster.colour)];
    }
    [[nodiscard]] const Cluster& dots() const { return m_dots; }  // for what is cut off

private:
    // Takes the marks out of the characters. Gives the colour of each character that stays.
    std::vector<std::int16_t> takeMarks();
    void shape(std::u32string_view characters, std::size_t first, std::size_t end);

    Asset<Font> m_font;
    std::u32string m_characters;
    std::vector<Glyph> m_glyphs;
    std::vector<Cluster> m_clusters;
    std::vector<Colour> m_colours;
    Cluster m_dots{};
};
