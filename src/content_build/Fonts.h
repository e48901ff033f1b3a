#pragma once

#include "files/Files.h"

#include <map>
#include <set>

// The typefaces of each font, in the order in which they are searched for a letter.
using FontFiles = std::map<std::string, std::vector<Bytes>>;

// Cuts the fonts of fonts.json to the letters in `used`, so that scripts with thousands of them
// take little room.
FontFiles buildFonts(const Path& content, const std::set<char32_t>& used);

// Adds what is needed in any case: the letters of Latin, Greek and Cyrillic scripts, and signs.
void addCommonLetters(std::set<char32_t>& letters);
