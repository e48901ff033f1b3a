#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <map>
#include <string>

// A picture before it is drawn, and how it is placed; see content/drawings/README.md.
struct Drawing {
    std::string svg;              // a file beside the list of drawings, named by its digest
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

// All pictures of content/drawings, by name. The functions there run only when something of the
// folder or the palette has changed since the last time. What fails in one of them throws a
// DataError.
std::map<std::string, Drawing> readDrawings(const Path& content, const Path& cache);
