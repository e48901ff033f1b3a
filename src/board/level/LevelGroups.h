#pragma once

// The members of a zip of levels that list those of a type: a name in each line, and a digit for each difficulty.
struct LevelGroup {
    const char *desc, *diff;
};
inline constexpr LevelGroup levelGroups[] = {{"LevelsDescriptor.txt", "LevelsDifficulty.txt"},
    {"LevelsLegendaryDescriptor.txt", "LevelsLegendaryDifficulty.txt"},
    {"LevelsEventXStage1Descriptor.txt", "LevelsEventXStage1Difficulty.txt"},
    {"LevelsEventXStage2Descriptor.txt", "LevelsEventXStage2Difficulty.txt"},
    {"LevelsEventXStage3Descriptor.txt", "LevelsEventXStage3Difficulty.txt"}};
