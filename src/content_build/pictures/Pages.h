#pragma once

#include "packs/Pack.h"
#include "pictures/Drawings.h"

#include <memory>
#include <vector>

// Returns the drawn picture. It comes from the cache if an earlier build has already drawn it.
Picture drawn(const Drawing& drawing, std::string_view name, const Path& cache);

// An atlas: pictures that are loaded together, by name. An atlas whose own name begins with '/' has only one
// picture, with a texture of its own.
struct Atlas {
    std::map<std::string, Drawing> members;
    bool close = false;      // pictures may be cut, and may overlap in their clear corners
    bool seenLarge = false;  // drawn at half of their size or larger
};
using Atlases = std::map<std::string, Atlas>;

// Lays the pictures of each atlas on as few pages as they need. Each page comes as a pack of its own, with
// the sprites that lie on it. A page is made again only when something on it has changed.
std::vector<std::shared_ptr<Pack>> buildPages(const Atlases& atlases, const Path& cache);
