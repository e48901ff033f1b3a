#pragma once

#include <array>
#include <string>
#include <string_view>

class AssetManager;

// Islands are numbered from 1. Each has a pack of decorations and two of items.
inline constexpr int islandCount = 5;
std::array<std::string, 3> islandBundles(int island);

// The newest island up to `island` whose packs are on the device.
int newestIslandHere(const AssetManager& assets, int island);

// The regions of each island, their templates, and the object that holds what was made from them.
struct RegionRange {
    int first, last;
};
inline constexpr RegionRange REGIONS_BY_ISLANDS[islandCount] = {{0, 5}, {6, 8}, {9, 11}, {12, 12}, {13, 14}};
std::string regionTemplate(int region);
inline constexpr std::string_view REGIONS_HOLDER = "RegionsHolder";
