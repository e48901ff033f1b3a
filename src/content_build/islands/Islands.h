#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>
#include <string>
#include <vector>

// A look that the player may choose for an item. Its number is its place among the item's rows.
struct SkinRow {
    std::string item, drawing;
    int gold;
};

// Makes the templates of the islands from the short rows of content/islands: their regions, their things and
// every look of each thing. The README there tells what the rows may say.
std::vector<SkinRow> addIslands(
    const Path& content, const Path& cache, std::map<std::string, Json>& templates);
