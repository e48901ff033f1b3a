#pragma once

#include "input/Input.h"

// Writes a text as on a keyboard: the key of each letter goes down, and then comes its text. Shortcuts hear
// of the key, too.
void strikeKeys(Input& input, std::string_view text);
