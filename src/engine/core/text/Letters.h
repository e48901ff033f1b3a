#pragma once

#include <string>
#include <string_view>

// Turns capital letters into small ones, in every alphabet and whatever language the device speaks.
std::string lowerCase(std::string_view text);
