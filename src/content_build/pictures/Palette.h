#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// The colours of palette.json by name: "tile.red.dark" is "#c4203f".
class Palette {
public:
    explicit Palette(const Path& file);

    [[nodiscard]] const std::string* find(std::string_view name) const;

    // Replaces names of colours, such as "@tile.red", by the colours. "@shade/60" is the colour "shade" at 60
    // % strength. `file` is only named in messages.
    void fill(Json& json, std::string_view file) const;

private:
    std::map<std::string, std::string, std::less<>> m_colours;
};
