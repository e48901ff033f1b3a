#pragma once

#include <string>
#include <string_view>

// A stranger's text, as one line that can be read: nothing in it breaks the line or turns its
// direction, and what is longer than anybody may write is cut off.
std::string plainText(std::string_view written, std::size_t mostLetters = 100);

// A stranger's name, made readable as by `plainText`. A name of which nothing can be seen becomes "Somebody",
// or "Club".
std::string personsName(std::string_view written, std::size_t mostLetters = 100);
std::string clubsName(std::string_view written, std::size_t mostLetters = 100);
