#pragma once

#include "packs/Pack.h"

class AssetStore;
struct PackRules;

// Lists what keeps players from the islands and areas that stand in `folder`, the folder of the sources.
// `content` is a pack with all of the content.
[[nodiscard]] std::vector<std::string> islandFaults(
    Pack& content, AssetStore& store, const PackRules& rules, const Path& folder);
