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
        std::uint32_t character;  // its first one's place in `characters`
        std::uint32_t firstGlyph;
        std::uint32_t glyphCount = 0;
        float advance = 0;
        std::int16_t colour = -1;  // place in `colours`; -1: the text's own
        Break after = Break::never;
        bool blank = false;  // takes no room at the end of a line
    };

    [[nodiscard]] const Asset<Font>& font() const { return font_; }
    [[nodiscard]] const std::u32string& characters() const { return characters_; }  // without marks
    [[nodiscard]] const std::vector<Cluster>& clusters() const { return clusters_; }
    [[nodiscard]] std::span<const Glyph> glyphs(const Cluster& cluster) const {
        return {glyphs_.data() + cluster.firstGlyph, cluster.glyphCount};
    }
    [[nodiscard]] const Colour& colour(const Cluster& cluster, const Colour& own) const {
        return cluster.colour < 0 ? own : colours_[static_cast<std::size_t>(cluster.colour)];
    }
    [[nodiscard]] const Cluster& dots() const { return dots_; }  // for what is cut off

private:
    std::vector<std::int16_t> takeMarks();  // out of the characters; the colour of each that stays
    void shape(std::u32string_view characters, std::size_t first, std::size_t end);

    Asset<Font> font_;
    std::u32string characters_;
    std::vector<Glyph> glyphs_;
    std::vector<Cluster> clusters_;
    std::vector<Colour> colours_;
    Cluster dots_{};
};
