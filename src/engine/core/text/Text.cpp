#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <locale>
#include <sstream>

namespace {

constexpr char32_t broken = 0xFFFD;

char32_t nextCodePoint(std::string_view text, std::size_t& at) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(at++);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 && first < 0xF5   ? 3
                     : first >= 0xE0 && first < 0xF0 ? 2
                     : first >= 0xC2 && first < 0xE0 ? 1
                                                     : 0;
    if (more == 0) return broken;
    char32_t code = first & (0x3Fu >> more);
    for (int i = 0; i < more; ++i) {
        if (at == text.size() || (byte(at) & 0xC0) != 0x80) return broken;
        code = code << 6 | (byte(at++) & 0x3Fu);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    const bool surrogate = code >= 0xD800 && code < 0xE000;
    return code < least[more] || code > 0x10FFFF || surrogate ? broken : code;
}

// In UTF-8 the first byte tells how many bytes follow; each of these holds six bits.
void append(std::string& text, char32_t code) {
    constexpr char32_t marks[] = {0, 0xC0, 0xE0, 0xF0};
    const int more = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    text += static_cast<char>(marks[more] | code >> 6 * more);
    for (int left = more - 1; left >= 0; --left) text += static_cast<char>(0x80 | (code >> 6 * left & 0x3F));
}

int wholeNumber(std::string_view text, int otherwise) {
    int number = otherwise;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : otherwise;
}

// Writes a number with at least `least` digits before the point, and with commas between thousands if wanted.
std::string digits(double magnitude, int least, int decimals, bool thousands) {
    std::string text = fmt::format("{:.{}f}", magnitude, decimals);
    std::size_t whole = std::min(text.find('.'), text.size());
    if (const auto missing = static_cast<std::size_t>(std::max(least, 0)); whole < missing) {
        text.insert(0, missing - whole, '0');
        whole = missing;
    }
    if (thousands)
        for (std::size_t i = whole; i > 3;) text.insert(i -= 3, 1, ',');
    return text;
}

std::string formatNumber(double number, std::string_view style) {
    const std::string sign = number < 0 ? "-" : "";
    const double magnitude = std::abs(number);
    const char kind = style.front();
    const std::string_view rest = style.substr(1);
    if (kind == 'D' || kind == 'd') return sign + digits(magnitude, wholeNumber(rest, 1), 0, false);
    if (kind == 'F' || kind == 'f') return sign + digits(magnitude, 1, wholeNumber(rest, 2), false);
    if (kind == 'N' || kind == 'n') return sign + digits(magnitude, 1, wholeNumber(rest, 2), true);
    // Any other style is a pattern: "00", "0.0", "#,0", "0.##".
    const std::string_view before = style.substr(0, style.find('.'));
    const std::string_view after = before.size() < style.size() ? style.substr(before.size() + 1) : "";
    std::string text = digits(magnitude, static_cast<int>(std::ranges::count(before, '0')),
        static_cast<int>(after.size()), before.find(',') != before.npos);
    const auto optional = static_cast<std::size_t>(std::ranges::count(after, '#'));
    for (std::size_t i = 0; i < optional && text.ends_with('0'); ++i) text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    return sign + text;
}

std::string formatValue(const TextValue& value, std::string_view style) {
    return std::visit(
        [style]<class T>(const T& plain) {
            if constexpr (std::is_arithmetic_v<T>)
                if (!style.empty()) return formatNumber(static_cast<double>(plain), style);
            return fmt::format("{}", plain);
        },
        value);
}

}  // namespace

std::u32string toCodePoints(std::string_view text) {
    std::u32string result;
    result.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) result += nextCodePoint(text, at);
    return result;
}

std::u16string toUtf16(std::string_view text) {
    std::u16string result;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t code = nextCodePoint(text, at);
        if (code < 0x10000) {
            result += static_cast<char16_t>(code);
        } else {
            result += static_cast<char16_t>(0xD7C0 + (code >> 10));
            result += static_cast<char16_t>(0xDC00 + (code & 0x3FF));
        }
    }
    return result;
}

std::string toUtf8(std::u32string_view text) {
    std::string result;
    for (const char32_t code : text) append(result, code);
    return result;
}

std::string toUtf8(std::u16string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char32_t unit = text[i];
        const bool high = unit >= 0xD800 && unit < 0xDC00;
        if (high && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
            append(result, 0x10000 + ((unit - 0xD800) << 10) + (text[++i] - 0xDC00u));
        else
            append(result, unit >= 0xD800 && unit < 0xE000 ? broken : unit);
    }
    return result;
}

std::string formatText(std::string_view format, const std::vector<TextValue>& values) {
    std::string result;
    for (std::size_t at = 0; at < format.size(); ++at) {
        const std::size_t end = format[at] == '{' ? format.find('}', at) : format.npos;
        if (end == format.npos) {
            result += format[at];
            continue;
        }
        const std::string_view whole = format.substr(at + 1, end - at - 1);
        const std::string_view place = whole.substr(0, whole.find_first_of(",:"));
        const std::size_t colon = std::min(whole.find(':'), whole.size());
        const std::string_view width =
            place.size() < colon ? whole.substr(place.size() + 1, colon - place.size() - 1) : "";
        const int index = wholeNumber(place, -1);
        if (index < 0 || static_cast<std::size_t>(index) >= values.size()) {
            result += format[at];
            continue;
        }
        const std::string text = formatValue(
            values[static_cast<std::size_t>(index)], colon < whole.size() ? whole.substr(colon + 1) : "");
        const int least = wholeNumber(width, 0);
        result += least < 0 ? fmt::format("{:<{}}", text, -least) : fmt::format("{:>{}}", text, least);
        at = end;
    }
    return result;
}

// Blanks separate the thousands, since half of the players would read a comma or a point as the beginning of
// a fraction.
std::string withThousands(std::int64_t number) {
    std::string text = std::to_string(number);
    const std::size_t first = number < 0 ? 1 : 0;
    if (text.size() - first <= 4) return text;
    for (std::size_t place = text.size(); place > first + 3;) text.insert(place -= 3, 1, ' ');
    return text;
}

std::vector<std::string> splitLines(std::string_view text) {
    std::vector<std::string> lines;
    while (!text.empty()) {
        const std::size_t end = text.find('\n');
        std::string_view line = text.substr(0, end);
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.emplace_back(line);
    }
    return lines;
}

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const std::size_t begin = text.find_first_not_of(blanks);
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

// By a stream, since the library that phones have reads only whole numbers with from_chars.
std::optional<double> decimalFrom(std::string_view text) {
    std::istringstream in{std::string(text)};
    in.imbue(std::locale::classic());
    double number = 0;
    if (!(in >> number) || in.peek() != std::char_traits<char>::eof()) return std::nullopt;
    return number;
}

std::string inShortLines(std::string_view text, std::size_t longest) {
    std::string result;
    for (const std::string& each : split(text, '\n')) {
        std::u32string line = toCodePoints(each);
        while (line.size() > longest) {
            const std::size_t blank = line.rfind(U' ', longest);
            const bool cut = blank == line.npos || blank == 0;
            result += toUtf8(std::u32string_view(line).substr(0, cut ? longest : blank)) + '\n';
            line.erase(0, cut ? longest : blank + 1);
        }
        result += toUtf8(line) + '\n';
    }
    result.pop_back();
    return result;
}

std::string replaceEach(std::string_view text, std::string_view what, std::string_view with) {
    std::string result;
    for (std::size_t end; !what.empty() && (end = text.find(what)) != text.npos;
         text.remove_prefix(end + what.size())) {
        result += text.substr(0, end);
        result += with;
    }
    return result += text;
}
