#pragma once

#include "input/Input.h"

// Types a text as on a keyboard: for each letter first the key goes down, then its text
// is sent. So shortcuts see the keys, too.
void strikeKeys(Input& input, std::string_view text);
