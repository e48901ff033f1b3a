#pragma once

#include "scene/fwd.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// Parts of templates that code takes by their names and can't do without: see `SceneObject::need`.
struct NeededParts {
    std::string_view of;     // the template, as in content/templates; * stands for any letters
    std::string_view parts;  // separated by blanks
};
std::span<const NeededParts> neededParts();

// Those that this template lacks.
std::vector<std::string> missingParts(std::string_view key, const SceneObject& root);
