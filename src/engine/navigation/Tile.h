#pragma once

#include "navigation/NavMesh.h"

#include <array>

// How one tile of a navigation mesh is made, and how one that comes from a file is checked.

inline constexpr int navMaxTiles = 1 << 12;  // both together have to fit into 22 bits
inline constexpr int navMaxPolygons = 1 << 10;
inline constexpr int navTileCells = 80;

inline float navTileSide(const NavSettings& settings) { return settings.cell * navTileCells; }
float navBorder(const NavSettings& settings);  // how far a tile looks beyond its edges
std::array<float, 11> navNumbers(const NavSettings& settings);

// Empty where nobody can walk.
Bytes buildNavTile(
    const NavSettings& settings, glm::vec3 lowest, int x, int z, std::span<const NavTriangle> ground);

// Whether everything in the tile stays inside it, so that walking on it reads nothing else.
bool isSoundNavTile(std::span<const std::uint8_t> tile, int x, int z);
