#pragma once

#include "scene/Values.h"
#include "text/Font.h"

// A text as glyphs, without line breaks. It is made once and can be laid out any number of times. All lengths
// are for a letter size of 1.
class ShapedText {
public:
    // Whether "<color=#rrggbb>" .. "</color>" sets a colour or is shown as text.
    enum class Marks { read, asText };
    ShapedText() = default;
    ShapedText(Asset<Font> font, std::string_view text, Marks marks = Marks::read);

    struct Glyph {
        std::uint32_t index;
        std::uint32_t face;  // number of the typeface in the font
        glm::vec2 at;        // from the beginning of its cluster
    };
    enum class Break : std::uint8_t { never, may, must };
    // Characters that neither the caret nor a line break can separate; mostly there is only one.
    struct Cluster {
        std::uint32_t character;  // its first character in `characters`
        std::uint32_t firstGlyph;
        std::uint32_t glyphCount = 0;
        float advance = 0;
        std::int16_t colour = -1;  // number in `m_colours`; -1: the text's own colour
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
    // The dots that stand for text that is cut off.
    [[nodiscard]] const Cluster& dots() const { return m_dots; }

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
