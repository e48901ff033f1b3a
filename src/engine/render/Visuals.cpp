#include "render/Visuals.h"

#include "render/Renderer.h"

#include <algorithm>
#include <cmath>

std::size_t Visuals::layerPlace(std::string_view name) const {
    const auto placeIn = [](const std::vector<std::string>& row, std::string_view layer) {
        return static_cast<std::size_t>(std::ranges::find(row, layer) - row.begin());
    };
    if (isStack(name)) return layers.size() + placeIn(stacks, name);
    for (const std::string_view wanted : {name, std::string_view("Default")})
        if (const std::size_t place = placeIn(layers, wanted); place < layers.size()) return place;
    return 0;
}

bool Visuals::isStack(std::string_view layer) const {
    return std::ranges::find(stacks, layer) != stacks.end();
}

std::uint64_t Visuals::placeOf(const Renderer& renderer, const Renderer* onCanvas, float distance) const {
    const Renderer& placed = onCanvas && isStack(onCanvas->sortingLayer()) ? *onCanvas : renderer;
    const auto layer = static_cast<std::uint64_t>(layerPlace(placed.sortingLayer())) << 48;
    const auto order = static_cast<std::uint64_t>(std::clamp(renderer.order(), -32768, 32767) + 32768);
    if (isStack(placed.sortingLayer())) return layer | (placed.born() & 0xFFFF'FFFF) << 16 | order;

    // Distances that differ by less than this count as equal, so that the last bits of a sum don't
    // decide what covers what.
    constexpr float leastStep = 0.00001f;
    const std::int64_t steps = std::llround(distance / leastStep);
    const std::int64_t nearer = std::clamp<std::int64_t>((std::int64_t{1} << 31) - steps, 0, 0xFFFF'FFFF);
    return layer | order << 32 | static_cast<std::uint64_t>(nearer);
}
