#pragma once

#include <string>
#include <string_view>

// Knows the letters of every alphabet, whatever language the device speaks.
std::string lowerCase(std::string_view text);
