#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// The colours of palette.json by name: "tile.red.dark" is "#c4203f".
class Palette {
public:
    explicit Palette(const Path& file);

    [[nodiscard]] const std::string* find(std::string_view name) const;

    // Puts colours in the place of all texts like "@tile.red" and "@shade/60", which is that colour
    // at 60 % strength. `file` stands in messages.
    void fill(Json& json, std::string_view file) const;

private:
    std::map<std::string, std::string, std::less<>> m_colours;
};
