#pragma once

#include "design/Level.h"
#include "files/Files.h"

// Reads levels in all their forms: drawn as a picture, written by the editor, or in the zip for players.

// Reads a level's picture or the editor's text.
Level readLevelText(std::string_view text, std::string_view source);

struct PublishedLevel {
    std::string name;  // the name of its file in the zip, without ".json"
    int type, number;  // `type` is a place in `levelGroups`; `number` counts from 1 within it
    bool hard;
    std::string text;
};
// All levels of a zip, in the order in which players play them. Throws DataError if a listed level
// is missing.
std::vector<PublishedLevel> publishedLevels(const Path& zip);
// Finds a level by "levels.zip:21" (a number on the island) or "levels.zip:melon-storm" (a name). None if
// `asked` doesn't name a zip. Throws DataError if the zip has no such level.
std::optional<PublishedLevel> publishedLevelNamed(const std::string& asked);
