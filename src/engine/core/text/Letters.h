#pragma once

#include <string>
#include <string_view>

// Of every alphabet, whatever language the device speaks.
std::string lowerCase(std::string_view text);
