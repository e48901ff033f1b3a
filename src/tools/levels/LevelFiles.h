#pragma once

#include "files/Files.h"
#include "level/Level.h"

// Levels in the forms that people have: drawn as a picture, written by the editor, or in the zip
// that players get.

// Reads a level's picture or the editor's text.
Level readLevelText(std::string_view text, std::string_view source);

struct PublishedLevel {
    std::string name;  // of its member, without ".json"
    int type, number;  // `type` is a place in `levelGroups`; `number` counts from 1 within it
    bool hard;
    std::string text;
};
// All levels of a zip, in the order in which players meet them. Throws DataError if the zip lists a
// level that it doesn't have.
std::vector<PublishedLevel> publishedLevels(const Path& zip);
// The level that "levels.zip:21" or "levels.zip:melon-storm" names; a number means a level of the
// island. None if no zip is named. Throws DataError if the zip has no such level.
std::optional<PublishedLevel> publishedLevelNamed(const std::string& asked);
