#pragma once

#include "pictures/Drawings.h"

struct IslandFile;
using Drawings = std::map<std::string, Drawing>;

// The cells of the sea that are always hidden by an island's ground. SeaRenderer uses the same cells.
Json cellsUnderLand(
    const IslandFile& island, const std::string& folder, const Drawings& drawings, const Path& cache);

// Joins the shallows of all areas of an island into one picture around the middle of the world, such
// as "island2/shallows".
void joinShallows(const Path& content, const Path& cache, Drawings& drawings);
