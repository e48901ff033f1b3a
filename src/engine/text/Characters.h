#pragma once

#include <optional>

// What kind of character it is, in every alphabet.
bool isLetter(char32_t character);
bool isMark(char32_t character);     // an accent or a vowel's sign: part of the letter before it
bool isVisible(char32_t character);  // known, and neither a blank nor a control character

// The single character for a letter with this mark, if there is one.
std::optional<char32_t> compose(char32_t letter, char32_t mark);
