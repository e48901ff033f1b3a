#pragma once

#include "device/SystemLanguage.h"

#include <string_view>

// A language that the game has texts in.
struct TextLanguage {
    SystemLanguage number;
    std::string_view column;  // its name in the tables of texts, and that of its file in the game
    // The name of the letter forms in fonts, if other languages write the same letters differently.
    std::string_view glyphForms = {};
};

// Each returns null if there is no such language.
const TextLanguage* textLanguage(int number);
const TextLanguage* textLanguage(std::string_view column);
