#pragma once

#include "level/Level.h"

// Levels are drawn as pictures in text (see content/levels/README.md) and played from the level file made of them.
//
// Throws DataError, which names the file, the line and what is wrong with it.
Level readLevelPicture(std::string_view text, std::string_view source);
