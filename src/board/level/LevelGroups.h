#pragma once

// The two files in a zip that list its levels of one type: one has a name in each line, the other a
// digit for the difficulty of each.
struct LevelGroup {
    const char *desc, *diff;
    const char* name;  // of the type, for designers
};
inline constexpr LevelGroup levelGroups[] = {{"LevelsDescriptor.txt", "LevelsDifficulty.txt", "Normal"},
    {"LevelsLegendaryDescriptor.txt", "LevelsLegendaryDifficulty.txt", "Legendary"},
    {"LevelsEventXStage1Descriptor.txt", "LevelsEventXStage1Difficulty.txt", "Event X Stage 1"},
    {"LevelsEventXStage2Descriptor.txt", "LevelsEventXStage2Difficulty.txt", "Event X Stage 2"},
    {"LevelsEventXStage3Descriptor.txt", "LevelsEventXStage3Difficulty.txt", "Event X Stage 3"}};
