#pragma once

#include "data/Record.h"
#include "packs/Picture.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// Draws a picture as large as asked for; throws DataError with what librsvg says.
Picture drawPicture(const std::string& svg, int width, int height, std::string_view name);

// A picture as a page has to hold it. Other pictures may lie where it is clear, so that their
// rectangles can meet.
struct AtlasShape {
    int width, height;
    // Left, top, width and height of each part that isn't clear; empty: the whole picture is
    // filled.
    std::vector<std::array<int, 4>> parts;
    int picture = -1;  // shapes with the same number lie on the same page
};
struct AtlasPlace {
    int page = 0, x = 0, y = 0;  // from the top left corner
    RECORD(AtlasPlace, page, x, y)
};
struct AtlasPages {
    std::vector<AtlasPlace> places;  // of each picture, in the order given
    std::vector<std::array<int, 2>> sizes;
    [[nodiscard]] std::int64_t area() const;
    RECORD(AtlasPages, places, sizes)
};
// The gap between what is filled: wide enough for drawing it at a quarter of its size, and at half
// of it.
constexpr int atlasGap = 8, closeGap = 4;
// Returns no pages if the shapes of one picture don't fit on one.
AtlasPages packPages(const std::vector<AtlasShape>& shapes, int largestPage, int gap = atlasGap);

// Copies a part of a picture into a page where (x, y) is the picture's corner, with what lies
// around the part. The picture's edge points are repeated around it, so that neighbours never shine
// through.
void copyInto(Picture& page, const Picture& picture, const std::array<int, 4>& part, int x, int y, int gap);
