#pragma once

#include "text/Text.h"

// The levels of one type are listed by two files in the zip. `desc` has a name in each line, `diff` one digit
// for the difficulty of each level.
struct LevelGroup {
    const char *desc, *diff;
    const char* name;  // the type's name for designers
};
inline constexpr LevelGroup levelGroups[] = {{"LevelsDescriptor.txt", "LevelsDifficulty.txt", "Normal"},
    {"LevelsLegendaryDescriptor.txt", "LevelsLegendaryDifficulty.txt", "Legendary"},
    {"LevelsEventXStage1Descriptor.txt", "LevelsEventXStage1Difficulty.txt", "Event X Stage 1"},
    {"LevelsEventXStage2Descriptor.txt", "LevelsEventXStage2Difficulty.txt", "Event X Stage 2"},
    {"LevelsEventXStage3Descriptor.txt", "LevelsEventXStage3Difficulty.txt", "Event X Stage 3"}};

// The names in such a list. An empty line, as some editors leave one at the end, is no level.
inline std::vector<std::string> levelsListedIn(std::string_view list) {
    std::vector<std::string> names = splitLines(list);
    std::erase_if(names, [](const std::string& name) { return trim(name).empty(); });
    return names;
}
