#pragma once

#include "level/Level.h"

// Makes a level from its picture in text (see content/levels/README.md), or from the level editor's text, which a
// level has that was taken over from there.
//
// Throws DataError, which names the file, the line and what is wrong with it.
Level readLevelPicture(std::string_view text, std::string_view source);
