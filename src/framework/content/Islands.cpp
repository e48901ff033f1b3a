/*
 * Makes the names of packs and templates from numbers, and finds the newest complete island.
 */
#include "content/Islands.h"

#include "content/AssetManager.h"

#include <fmt/format.h>

std::array<std::string, 3> islandBundles(int island) {
    return {fmt::format("island_{}_decorations.uab", island),
        fmt::format("island_{}_metagameitems.uab", island),
        fmt::format("island_{}_metagameitems_ea.uab", island)};
}

int newestIslandHere(const AssetManager& assets, int island) {
    // For 7 the search begins at 5. Island 1 is the floor, returned without a look at its packs.
    island = std::clamp(island, 1, islandCount);
    while (island > 1 && !assets.getMissingBundlesForIsland(island).empty()) --island;
    return island;
}

std::string regionTemplate(int region) {
    return fmt::format("Assets/Bundles/regions/active/Region{}Active", region);
}
