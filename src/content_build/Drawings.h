#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <map>
#include <string>

// How a picture is placed; see content/pictures/README.md.
struct PictureSettings {
    float unit = 1;
    float scale = 1;
    std::array<float, 4> border{};
    std::array<float, 2> pivot{0.5f, 0.5f};
    bool repeat = false;
    static constexpr auto record() {
        return fields(field(&PictureSettings::unit, "unit"), field(&PictureSettings::scale, "scale"),
            field(&PictureSettings::border, "border"), field(&PictureSettings::pivot, "pivot"),
            field(&PictureSettings::repeat, "repeat"));
    }
};

struct Drawing {
    std::string svg;  // complete, without marks
    PictureSettings settings;
};

// Reads the folder of drawings and gives every picture in it, families included, by its key. What can't be filled in
// throws a DataError that names the drawing.
std::map<std::string, Drawing> readDrawings(const Path& content);
