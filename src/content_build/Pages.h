#pragma once

#include "Drawings.h"
#include "packs/Pack.h"

#include <memory>
#include <vector>

// The picture as points. It is drawn only if no build has done so before.
Picture drawn(const Drawing& drawing, std::string_view name, const Path& cache);

// Pictures that are loaded together, by the name of their atlas. An atlas whose name begins with
// '/' holds a single picture, whose texture is its own.
struct Atlas {
    std::map<std::string, Drawing> members;
    bool close = false;      // pictures may be cut, and reach into each other's clear corners
    bool seenLarge = false;  // at half their size at least
};
using Atlases = std::map<std::string, Atlas>;

// Lays the pictures of each atlas on as few pages as they need. Each page comes as a pack of its
// own, with the sprites that lie on it. A page is made again only when something on it has changed.
std::vector<std::shared_ptr<Pack>> buildPages(const Atlases& atlases, const Path& cache);
