#pragma once

#include <string>
#include <string_view>

// What a stranger wrote, as one line of letters that can be read: nothing in it breaks the line or turns its direction, and what
// is longer than anybody may write is cut off.
std::string plainText(std::string_view written, std::size_t mostLetters = 100);
