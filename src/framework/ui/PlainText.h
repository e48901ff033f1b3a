#pragma once

#include <string>
#include <string_view>

// What a stranger wrote, as one line of letters that can be read: nothing in it breaks the line or turns its direction, and what
// is longer than anybody may write is cut off.
std::string plainText(std::string_view written, std::size_t mostLetters = 100);

// The same of a name. Where nothing of it can be seen, others still see that somebody is there, or a club.
std::string personsName(std::string_view written, std::size_t mostLetters = 100);
std::string clubsName(std::string_view written, std::size_t mostLetters = 100);
