#pragma once

#include "packs/Picture.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Draws a picture as large as asked for; throws DataError with what librsvg says.
Picture drawPicture(const std::string& svg, int width, int height, std::string_view name);

// Rectangles in as few square pages as they need, none turned.
struct AtlasPlace {
    int page = 0, x = 0, y = 0;  // from the top left corner
};
struct AtlasPages {
    std::vector<AtlasPlace> places;  // of each picture, in the order given
    std::vector<std::pair<int, int>> sizes;
};
AtlasPages packPages(const std::vector<std::pair<int, int>>& sizes, int largestPage, int gap);

// Copies a picture into a page, its edge points once more around it, so that neighbours never shine through.
void copyInto(Picture& page, const Picture& picture, int x, int y, int gap);
