#pragma once

#include <string_view>

// What is played on an island: `before`, and once the thing `mended` has come to its step `steps`,
// also `after`.
struct IslandTunes {
    std::string_view before;
    const char* mended;
    int steps;
    std::string_view after;
};

// A row for each island, from the first on. A tune that only one island plays may come with its pack.
inline constexpr IslandTunes islandTunes[] = {
    {"island", "Lighthouse", 3, "island-evening"},  // its lamp is lit
    {"island2-fog", "LampMast", 1, "island2-sun"},  // Grandma is found
    {"island3", "CrateTower", 3, "island2-sun"},    // its lamp is seen from home
};
