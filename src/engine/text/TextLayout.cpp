#include "text/TextLayout.h"

#include <algorithm>
#include <limits>

namespace {

constexpr float endless = std::numeric_limits<float>::max();
constexpr float tolerance = 1e-3f;  // what was measured must fit into what was measured

using Lines = std::vector<TextLayout::Line>;

// Breaks a text into lines of at most `width`, in letter sizes. False when a word had to be torn.
bool breakLines(const ShapedText& text, float width, Lines& lines) {
    const auto& clusters = text.clusters();
    const auto count = static_cast<std::uint32_t>(clusters.size());
    bool whole = true;
    lines.clear();
    lines.push_back({0, 0, 0});
    float pen = 0;
    // Where the line could end, had it to: after this cluster, with this width.
    std::uint32_t chance = 0;
    float chanceWidth = 0, written = 0;
    const auto begin = [&](std::uint32_t at, float lineWidth) {
        lines.back().end = at;
        lines.back().width = lineWidth;
        lines.push_back({at, at, 0});
        pen = written = 0;
        chance = at;
    };
    for (std::uint32_t i = 0; i < count; ++i) {
        const ShapedText::Cluster& cluster = clusters[i];
        if (!cluster.blank && pen + cluster.advance > width + tolerance && i > lines.back().first) {
            if (chance > lines.back().first) {
                i = chance;
                begin(chance, chanceWidth);
            } else {
                whole = false;
                begin(i, written);
            }
            --i;  // goes on with the first cluster of the new line
            continue;
        }
        pen += cluster.advance;
        if (!cluster.blank) written = pen;
        if (cluster.after == ShapedText::Break::must) begin(i + 1, written);
        if (cluster.after == ShapedText::Break::may) chance = i + 1, chanceWidth = written;
    }
    lines.back().end = count;
    lines.back().width = written;
    return whole;
}

float widest(const Lines& lines) {
    float result = 0;
    for (const TextLayout::Line& line : lines) result = std::max(result, line.width);
    return result;
}

// The height of so many lines, in letter sizes.
float heightOf(std::size_t lines, const Font& font, const TextStyle& style) {
    const float line = font.ascent() + font.descent();
    return line + line * style.lineSpacing * static_cast<float>(lines - 1);
}

// Leaves away what doesn't fit, for dots at its end.
void cutOff(const ShapedText& text, const TextStyle& style, const glm::vec2& box, Lines& lines) {
    const Font& font = *text.font();
    const auto fits = [&](std::size_t count) { return heightOf(count, font, style) <= box.y + tolerance; };
    bool cut = false;
    while (lines.size() > 1 && !fits(lines.size())) lines.pop_back(), cut = true;
    for (TextLayout::Line& line : lines) {
        const bool last = cut && &line == &lines.back();
        if (!last && line.width <= box.x + tolerance) continue;
        line.dots = true;
        line.width = 0;
        float pen = 0;
        const std::uint32_t end = line.end;
        for (line.end = line.first; line.end < end; ++line.end) {
            const ShapedText::Cluster& cluster = text.clusters()[line.end];
            if (pen + cluster.advance + text.dots().advance > box.x) break;
            pen += cluster.advance;
        }
        while (line.end > line.first && text.clusters()[line.end - 1].blank)
            pen -= text.clusters()[--line.end].advance;
        line.width = pen + text.dots().advance;
    }
}

}  // namespace

TextLayout TextLayout::of(const ShapedText& text, const TextStyle& style, const glm::vec2& box) {
    TextLayout result;
    result.size = style.size;
    if (!text.font() || style.size <= 0) return result;
    const Font& font = *text.font();
    const auto fits = [&](float size) {
        const bool whole = breakLines(text, style.wrap ? box.x / size : endless, result.lines);
        return whole && widest(result.lines) * size <= box.x + tolerance * size &&
               heightOf(result.lines.size(), font, style) * size <= box.y + tolerance * size;
    };
    result.fits = fits(style.size);
    if (!result.fits && style.leastSize > 0 && style.leastSize < style.size) {
        float low = style.leastSize, high = style.size;
        while (high - low > 0.25f) {
            const float middle = (low + high) / 2;
            (fits(middle) ? low : high) = middle;
        }
        result.size = low;
        result.fits = fits(low);  // also for its lines
    }
    if (style.dots) cutOff(text, style, box / result.size, result.lines);

    const float size = result.size;
    const float height = heightOf(result.lines.size(), font, style) * size;
    const auto place = static_cast<int>(style.alignment);
    const float across = static_cast<float>(place % 3) / 2, down = static_cast<float>(place / 3) / 2;
    float y = box.y - (box.y - height) * down - font.ascent() * size;
    for (Line& line : result.lines) {
        line.width *= size;
        line.at = {(box.x - line.width) * across, y};
        y -= (font.ascent() + font.descent()) * style.lineSpacing * size;
    }
    result.extent = {widest(result.lines), height};
    return result;
}

glm::vec2 TextLayout::caret(const ShapedText& text, std::size_t character) const {
    if (lines.empty()) return {0, 0};
    const auto& clusters = text.clusters();
    const auto firstCharacter = [&](const Line& line) {
        return line.first < clusters.size() ? clusters[line.first].character : text.characters().size();
    };
    const Line* line = &lines.front();
    for (const Line& next : lines)
        if (firstCharacter(next) <= character) line = &next;
    glm::vec2 at = line->at;
    for (std::uint32_t i = line->first; i < line->end && clusters[i].character < character; ++i)
        at.x += clusters[i].advance * size;
    return at;
}

std::size_t TextLayout::characterAt(const ShapedText& text, const glm::vec2& point) const {
    if (lines.empty() || !text.font()) return 0;
    const Line* line = &lines.front();
    for (const Line& next : lines)
        if (point.y < next.at.y + text.font()->ascent() * size) line = &next;
    const auto& clusters = text.clusters();
    float pen = line->at.x;
    for (std::uint32_t i = line->first; i < line->end; ++i) {
        const float advance = clusters[i].advance * size;
        if (point.x < pen + advance / 2) return clusters[i].character;
        pen += advance;
    }
    const bool endsOwnLine =
        line->end > line->first && clusters[line->end - 1].after == ShapedText::Break::must;
    if (endsOwnLine) return clusters[line->end - 1].character;
    return line->end < clusters.size() ? clusters[line->end].character : text.characters().size();
}

glm::vec2 preferredSize(const ShapedText& text, const TextStyle& style, std::optional<float> width) {
    if (!text.font() || style.size <= 0) return {0, 0};
    Lines lines;
    breakLines(text, width && style.wrap ? *width / style.size : endless, lines);
    return glm::vec2(widest(lines), heightOf(lines.size(), *text.font(), style)) * style.size;
}
