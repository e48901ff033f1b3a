#include "text/TextLayout.h"

#include <algorithm>
#include <limits>
#include <span>

namespace {

constexpr float endless = std::numeric_limits<float>::max();
constexpr float tolerance = 1e-3f;  // so that a text fits into the size that was measured for it

using Lines = std::vector<TextLayout::Line>;

// Whether a line break behind this cluster would tear a phrase. Numbers stay with the word behind them in
// every language, and so do Russian words of one letter, as "с" and "в". Chinese and Japanese have no blanks
// between words. There a phrase ends with a sign, and in Japanese also with the little words in Hiragana.
bool breaksPhrase(const ShapedText& text, std::uint32_t cluster) {
    const auto isHan = [](char32_t c) { return (c >= 0x2e80 && c < 0xac00) || c >= 0xf900; };
    const auto isHiragana = [](char32_t c) { return c >= 0x3041 && c <= 0x309f; };
    constexpr std::u32string_view signs = U"、。，！？：；…」』）";
    if (cluster + 1 >= text.clusters().size()) return false;
    const std::size_t next = text.clusters()[cluster + 1].character;
    const char32_t before = text.characters()[next - 1], after = text.characters()[next];
    if (before == U' ') {
        const char32_t last = next > 1 ? text.characters()[next - 2] : before;
        const bool counts = last >= U'0' && last <= U'9';  // "5 moves"
        const bool isAlone = next < 3 || text.characters()[next - 3] == U' ';
        const bool isRussian = last >= U'А' && last <= U'я';
        return isHan(after) || isHan(last) || counts || (isRussian && isAlone);
    }
    if (!isHan(before) && !isHan(after)) return false;
    // お and ご are the beginning of a polite word: "ライフを|お願い".
    const auto isPolite = [&](std::size_t place) {
        const char32_t letter = text.characters()[place];
        return (letter == U'お' || letter == U'ご') && place + 1 < text.characters().size() &&
               text.characters()[place + 1] >= 0x4e00;
    };
    if (isPolite(next - 1)) return true;
    if (isPolite(next)) return false;
    return signs.find(before) == signs.npos && (!isHiragana(before) || isHiragana(after));
}

// Breaks a text into lines of at most `width`, in letter sizes. False when a word had to be torn.
bool breakLines(const ShapedText& text, float width, Lines& lines) {
    const auto& clusters = text.clusters();
    const auto count = static_cast<std::uint32_t>(clusters.size());
    bool whole = true;
    lines.clear();
    lines.push_back({0, 0, 0});
    float pen = 0;
    // The last possible end of this line: before the cluster `chance`, where the line is `chanceWidth` wide.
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
            --i;  // this cluster begins the new line
            continue;
        }
        pen += cluster.advance;
        if (!cluster.blank) written = pen;
        if (cluster.after == ShapedText::Break::must) begin(i + 1, written);
        if (cluster.after == ShapedText::Break::may) {
            chance = i + 1;
            chanceWidth = written;
        }
    }
    lines.back().end = count;
    lines.back().width = written;
    return whole;
}

// Breaks the lines of a paragraph anew, into the same number of lines. They get equally long, and end between
// phrases if possible.
void evenOut(const ShapedText& text, float width, std::span<TextLayout::Line> lines) {
    constexpr float torn = 0.3f;  // cost of a break within a phrase; an empty line costs 1
    struct Place {
        std::uint32_t end;  // where the line ends
        float from, to;     // where the next line would begin, and where the last letter of this line ends
        bool poor;
    };
    std::vector<Place> places{{lines.front().first, 0, 0, false}};
    float pen = 0, written = 0;
    for (std::uint32_t i = lines.front().first; i < lines.back().end; ++i) {
        const ShapedText::Cluster& cluster = text.clusters()[i];
        pen += cluster.advance;
        if (!cluster.blank) written = pen;
        if (cluster.after == ShapedText::Break::may || i + 1 == lines.back().end)
            places.push_back({i + 1, pen, written, breaksPhrase(text, i)});
    }
    // The cheapest way to end a certain number of lines at a certain place: its cost, and where the line
    // before ends. `ways` is indexed by the number of lines, then by the place.
    struct Way {
        float cost = endless;
        std::size_t before = 0;
    };
    std::vector<std::vector<Way>> ways(lines.size() + 1, std::vector<Way>(places.size()));
    ways[0][0].cost = 0;
    for (std::size_t count = 1; count <= lines.size(); ++count)
        for (std::size_t end = count; end < places.size(); ++end)
            for (std::size_t before = end; before-- > 0;) {
                const float line = places[end].to - places[before].from;
                if (line > width + tolerance) break;
                if (ways[count - 1][before].cost == endless) continue;
                const float left = 1 - line / width;
                const float cost = ways[count - 1][before].cost + left * left + (places[end].poor ? torn : 0);
                if (cost < ways[count][end].cost) ways[count][end] = {cost, before};
            }
    if (ways.back().back().cost == endless) return;  // a word is wider than a line
    std::size_t end = places.size() - 1;
    for (std::size_t count = lines.size(); count > 0; --count) {
        const std::size_t before = ways[count][end].before;
        lines[count - 1] = {places[before].end, places[end].end, places[end].to - places[before].from};
        end = before;
    }
}

void evenOut(const ShapedText& text, float width, Lines& lines) {
    for (std::size_t first = 0, i = 0; i < lines.size(); ++i) {
        const bool ends =
            i + 1 == lines.size() || text.clusters()[lines[i].end - 1].after == ShapedText::Break::must;
        if (!ends) continue;
        if (i > first) evenOut(text, width, std::span(lines).subspan(first, i + 1 - first));
        first = i + 1;
    }
}

// Whether a line ends within a phrase.
bool isTorn(const ShapedText& text, const Lines& lines) {
    return std::any_of(lines.begin(), lines.end() - 1, [&text](const TextLayout::Line& line) {
        return line.end > line.first && text.clusters()[line.end - 1].after == ShapedText::Break::may &&
               breaksPhrase(text, line.end - 1);
    });
}

float widest(const Lines& lines) {
    float result = 0;
    for (const TextLayout::Line& line : lines) result = std::max(result, line.width);
    return result;
}

// The height of this many lines, in letter sizes.
float heightOf(std::size_t lines, const Font& font, const TextStyle& style) {
    const float line = font.ascent() + font.descent();
    return line + line * style.lineSpacing * static_cast<float>(lines - 1);
}

// Cuts off what doesn't fit, and puts dots in its place.
void cutOff(const ShapedText& text, const TextStyle& style, const glm::vec2& box, Lines& lines) {
    const Font& font = *text.font();
    const auto fits = [&](std::size_t count) { return heightOf(count, font, style) <= box.y + tolerance; };
    bool cut = false;
    while (lines.size() > 1 && !fits(lines.size())) {
        lines.pop_back();
        cut = true;
    }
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
        result.fits = fits(low);  // makes the lines for this size, too
    }
    if (result.fits && style.wrap) evenOut(text, box.x / result.size, result.lines);
    // Japanese has no blanks between its words. There a little smaller letters are better than a torn phrase.
    if (result.fits && style.wrap && style.leastSize > 0 && font.language() == "ja") {
        constexpr float little = 0.8f, step = 0.5f;
        const float least = std::max(style.leastSize, style.size * little);
        const TextLayout full = result;
        while (isTorn(text, result.lines)) {
            result.size -= step;
            if (result.size < least) {
                result = full;
                break;
            }
            fits(result.size);
            evenOut(text, box.x / result.size, result.lines);
        }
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
    const float room = width && style.wrap ? *width / style.size : endless;
    breakLines(text, room, lines);
    if (room < endless) evenOut(text, room, lines);
    return glm::vec2(widest(lines), heightOf(lines.size(), *text.font(), style)) * style.size;
}
