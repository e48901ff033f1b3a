#include "render/Visuals.h"

#include <algorithm>

int Visuals::layerPlace(std::string_view name) const {
    for (const std::string_view wanted : {name, std::string_view("Default")})
        if (const auto found = std::ranges::find(layers, wanted); found != layers.end())
            return static_cast<int>(found - layers.begin());
    return 0;
}
