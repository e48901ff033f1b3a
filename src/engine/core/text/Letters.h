#pragma once

#include <string>
#include <string_view>

// Works for the letters of every alphabet, whatever the device's language.
std::string lowerCase(std::string_view text);
