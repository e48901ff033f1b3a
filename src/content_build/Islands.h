#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>
#include <string>
#include <vector>

// A look that the player may choose for an item; the place in the item's list is its number.
struct SkinRow {
    std::string item, drawing;
    int gold;
};

// Makes the templates of the islands' regions, of their things and of each look that these can have
// from the short rows of content/islands. What may stand there is told in the README beside them.
std::vector<SkinRow> addIslands(
    const Path& content, const Path& cache, std::map<std::string, Json>& templates);
