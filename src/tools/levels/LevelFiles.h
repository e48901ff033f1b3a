#pragma once

#include "files/Files.h"
#include "level/Level.h"

// Levels as whoever tries them has them: drawn as a picture, written by the editor, or in the zip that players get.

// A file's text in either form.
Level readLevelText(std::string_view text, std::string_view source);

struct PublishedLevel {
    std::string name;  // of its member, without ".json"
    int type, number;  // as in the database of levels; from 1 on
    bool hard;
    std::string text;
};
// In the order in which players meet them. Throws DataError for a zip that lists what it doesn't have.
std::vector<PublishedLevel> publishedLevels(const Path& zip);
// The one that "levels.zip:21" names, or "levels.zip:melon-storm" where a number isn't enough: it is the island's. None where it
// names no level of a zip.
std::optional<PublishedLevel> publishedLevelNamed(const std::string& asked);
