#pragma once

#include "data/NamedEnum.h"
#include "text/ShapedText.h"

// clang-format off
#define ALIGNMENTS(value) \
    value(upperLeft, 0) value(upperCentre, 1) value(upperRight, 2) \
    value(middleLeft, 3) value(middleCentre, 4) value(middleRight, 5) \
    value(lowerLeft, 6) value(lowerCentre, 7) value(lowerRight, 8)
// clang-format on
NAMED_ENUM(Alignment, int, ALIGNMENTS)

// How a text fills its rectangle.
struct TextStyle {
    float size = 40;  // the letter size
    Alignment alignment = Alignment::middleCentre;
    bool wrap = true;
    float leastSize = 0;  // letters may shrink to this, so that the text fits; 0: they keep their size
    bool dots = false;    // text that still doesn't fit is cut off and ends with "…"
    float lineSpacing = 1;
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
    RECORD(TextStyle, size, alignment, wrap, leastSize, dots, lineSpacing)
};

// A text broken into lines and placed in a rectangle with its lower left corner at (0, 0), y up.
struct TextLayout {
    struct Line {
        std::uint32_t first, end;  // clusters
        float width;               // without the blanks at its end
        bool dots = false;         // the line was cut off and ends with dots
        glm::vec2 at{0, 0};        // where its first letter stands
    };
    float size = 0;  // the size that the letters got
    std::vector<Line> lines;
    glm::vec2 extent{0, 0};
    bool fits = true;  // whether all of it fits into the box, without a torn word

    static TextLayout of(const ShapedText& text, const TextStyle& style, const glm::vec2& box);

    // `caret` gives the caret's place before a character, on the line on which letters stand. `characterAt`
    // gives the character nearest to a point.
    [[nodiscard]] glm::vec2 caret(const ShapedText& text, std::size_t character) const;
    [[nodiscard]] std::size_t characterAt(const ShapedText& text, const glm::vec2& point) const;
};

// The size that a text takes when it is wrapped to `width`. Without a width it only has its own line breaks.
glm::vec2 preferredSize(const ShapedText& text, const TextStyle& style, std::optional<float> width = {});
