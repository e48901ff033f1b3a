#pragma once

#include "data/Record.h"
#include "packs/Picture.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// Draws a picture as large as asked for; throws DataError with what librsvg says.
Picture drawPicture(const std::string& svg, int width, int height, std::string_view name);

// The shape of a picture on a page. Other pictures may lie in its clear parts, so that their
// rectangles overlap.
struct AtlasShape {
    int width, height;
    // Left, top, width and height of each part that isn't clear. Empty: the whole picture counts as filled.
    std::vector<std::array<int, 4>> parts;
    int picture = -1;  // shapes with the same number lie on the same page
};
struct AtlasPlace {
    int page = 0, x = 0, y = 0;  // from the top left corner
    RECORD(AtlasPlace, page, x, y)
};
struct AtlasPages {
    std::vector<AtlasPlace> places;  // the place of each picture, in the order of the shapes
    std::vector<std::array<int, 2>> sizes;
    [[nodiscard]] std::int64_t area() const;
    RECORD(AtlasPages, places, sizes)
};
// The gap between filled parts. It is wide enough for pictures that are drawn at a quarter or at half of
// their size.
constexpr int atlasGap = 8, closeGap = 4;
// Returns no pages if the shapes of one picture don't fit on the same page.
AtlasPages packPages(const std::vector<AtlasShape>& shapes, int largestPage, int gap = atlasGap);

// Copies one part of a picture into a page, with the points around the part. `x` and `y` are the place of the
// picture's corner on the page. The points at the picture's edge are repeated around it, so that neighbours
// never shine through.
void copyInto(Picture& page, const Picture& picture, const std::array<int, 4>& part, int x, int y, int gap);
