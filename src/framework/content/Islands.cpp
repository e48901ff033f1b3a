#include "content/Islands.h"

#include <fmt/format.h>

std::array<std::string, 3> islandBundles(int island) {
    return {fmt::format("island_{}_decorations.uab", island),
        fmt::format("island_{}_metagameitems.uab", island),
        fmt::format("island_{}_metagameitems_ea.uab", island)};
}

std::string regionTemplate(int region) {
    return fmt::format("Assets/Bundles/regions/active/Region{}Active", region);
}
