#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <map>
#include <set>
#include <string>

// A picture before it is drawn, and how it is placed; see content/drawings/README.md.
struct Drawing {
    std::string svg;
    std::array<float, 2> pivot{0.5f, 0.5f};
    std::array<float, 4> border{}, around{};
    float unit = 1;
    float scale = 1;
    bool repeat = false;
    bool whole = false;
    static constexpr auto record() {
        return fields(field(&Drawing::svg, "svg"), field(&Drawing::pivot, "pivot"),
            field(&Drawing::border, "border"), field(&Drawing::around, "around"),
            field(&Drawing::unit, "unit"), field(&Drawing::scale, "scale"), field(&Drawing::repeat, "repeat"),
            field(&Drawing::whole, "whole"));
    }
};

// Those of the names that are a picture of content/drawings, by name. The functions there run only when something of
// the folder, the palette or the names has changed since the last time. What fails in one of them throws a DataError.
std::map<std::string, Drawing> readDrawings(
    const Path& content, const Path& cache, const std::set<std::string>& names);
