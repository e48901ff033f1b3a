#pragma once

#include <charconv>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Texts are UTF-8. Broken bytes become U+FFFD, never an error.

std::u32string toCodePoints(std::string_view text);
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u32string_view text);
std::string toUtf8(std::u16string_view text);

// A value that is put into a text of the game or of its translators.
using TextValue = std::variant<std::string, std::int64_t, double>;
template <class T>
TextValue textValue(const T& value) {
    if constexpr (std::is_integral_v<T>)
        return static_cast<std::int64_t>(value);
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<double>(value);
    else
        return std::string(value);
}

// Fills places such as "{0}", "{0:00}" and "{1,2:D2}": the value's number, the least width, then digits
// ("00", "D2"), decimals ("F1", "0.##") or thousands ("N0", "#,0"). Numbers are written as in American
// English. A place without a value stays as it stands.
std::string formatText(std::string_view format, const std::vector<TextValue>& values);
template <class... Values>
std::string fillText(std::string_view format, const Values&... values) {
    return formatText(format, {textValue(values)...});
}

std::string withThousands(std::int64_t number);              // 1234, 12 345, 1 234 567
std::vector<std::string> splitLines(std::string_view text);  // at "\n" or "\r\n"; no last empty line
std::vector<std::string> split(std::string_view text, char separator);
std::string_view trim(std::string_view text);
// Breaks the text into lines of at most `longest` characters, for places that don't wrap text. Longer words
// are cut.
std::string inShortLines(std::string_view text, std::size_t longest);

std::optional<double> decimalFrom(std::string_view text);  // for numberFrom

// The text as a number, whatever blanks are around it; none when it is anything else.
template <class Number>
std::optional<Number> numberFrom(std::string_view text) {
    text = trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    if constexpr (std::is_floating_point_v<Number>) {
        const std::optional<double> number = decimalFrom(text);
        return number ? std::optional(static_cast<Number>(*number)) : std::nullopt;
    } else {
        Number number{};
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
        return number;
    }
}
std::string replaceEach(std::string_view text, std::string_view what, std::string_view with);
