#pragma once

#include <optional>

// What a character is, in every alphabet.
bool isLetter(char32_t character);
bool isMark(char32_t character);     // an accent or a vowel's sign: part of the letter before it
bool isVisible(char32_t character);  // no blank, mark of direction or the like, and known at all

// The one character that looks like a letter with this mark, where there is one.
std::optional<char32_t> compose(char32_t letter, char32_t mark);
