#pragma once

#include "files/Files.h"

#include <map>
#include <set>

// The typefaces of each font, in the order in which they are searched for a letter.
using FontFiles = std::map<std::string, std::vector<Bytes>>;

// Cuts the fonts of fonts.json down to the letters in `used`. Otherwise scripts with thousands of letters
// would take much room.
FontFiles buildFonts(const Path& content, const std::set<char32_t>& used);

// Adds letters that are always needed: those of the Latin, Greek and Cyrillic scripts, and signs.
void addCommonLetters(std::set<char32_t>& letters);
