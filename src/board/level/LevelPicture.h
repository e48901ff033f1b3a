#pragma once

#include "level/Level.h"

// Makes a level from its picture in text (see content/levels/README.md).
//
// Throws DataError, which names the file, the line and what is wrong with it.
Level readLevelPicture(std::string_view text, std::string_view source);
