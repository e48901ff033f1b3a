#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <map>
#include <string>

// A picture that isn't drawn yet, and its size and pivot; see content/drawings/README.md.
struct Drawing {
    std::string svg;              // the name of an SVG file beside the list of drawings
    std::array<float, 2> size{};  // in its own units
    std::array<float, 2> pivot{0.5f, 0.5f};
    std::array<float, 4> border{}, around{};
    float unit = 1;
    float scale = 1;
    bool repeat = false;
    bool whole = false;
    [[nodiscard]] std::pair<int, int> pixels() const;
    RECORD(Drawing, svg, size, pivot, border, around, unit, scale, repeat, whole)
};

// All pictures of content/drawings, by name. The Python functions there run only when something in the folder
// or the palette has changed since the last time. Throws DataError when one of them fails.
std::map<std::string, Drawing> readDrawings(const Path& content, const Path& cache);
