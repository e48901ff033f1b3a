#pragma once

#include <string>
#include <string_view>

// Of every alphabet, whatever language the device speaks.
bool isLetter(char32_t character);
std::string lowerCase(std::string_view text);
