#include "widgets/PlainText.h"

#include "text/Characters.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"

namespace {

bool isBlank(char32_t c) {
    return c <= U' ' || (c >= 0x7f && c <= 0xa0) || (c >= 0x2000 && c <= 0x200a) || c == 0x2028 ||
           c == 0x2029 || c == 0x3000;
}
// Characters that nobody sees, such as marks of direction. With some of them a name could look like
// another one.
bool isUnseen(char32_t c) {
    return (c >= 0x200b && c <= 0x200f) || (c >= 0x202a && c <= 0x202e) || (c >= 0x2060 && c <= 0x206f) ||
           c == 0xad || c == 0x34f || c == 0xfeff || c == 0x61c || (c >= 0xe0000 && c <= 0xe0fff) ||
           // Letters that are drawn as nothing.
           c == 0x115f || c == 0x1160 || c == 0x3164 || c == 0xffa0 || c == 0x2800;
}

std::string nameOr(std::string_view nameless, std::string_view written, std::size_t mostLetters) {
    const std::string name = plainText(written, mostLetters);
    return name.empty() ? L::t(nameless) : name;
}

}  // namespace

std::string plainText(std::string_view written, std::size_t mostLetters) {
    constexpr std::size_t bytesInALetter = 4;
    constexpr int mostMarks = 2;  // on one letter: a tower of them would reach into other rows
    std::u32string line;
    int marks = 0;
    for (const char32_t c : toCodePoints(written.substr(0, mostLetters * bytesInALetter))) {
        if (isUnseen(c) || (isBlank(c) && (line.empty() || line.back() == U' '))) continue;
        if (isMark(c) && (line.empty() || line.back() == U' ')) continue;  // there is no letter to carry it
        marks = isMark(c) ? marks + 1 : 0;
        if (marks > mostMarks) continue;
        line += isBlank(c) ? U' ' : c;
    }
    if (line.size() > mostLetters) line = line.substr(0, mostLetters - 1) + U'…';
    return toUtf8(line);
}

std::string personsName(std::string_view written, std::size_t mostLetters) {
    return nameOr("Somebody", written, mostLetters);
}
std::string clubsName(std::string_view written, std::size_t mostLetters) {
    return nameOr("Club", written, mostLetters);
}
