#pragma once

#include "design/Level.h"

// The groups that make power-ups on boards for which no balance sheet says it, as those of tests.
std::vector<PowerUp> usualPowerUps();

// Makes a level from its picture in text (see content/levels/README.md), or from the level editor's text,
// which a level has that was taken over from there. The content's own levels take their power-ups from the
// balance sheet (see PowerUpSheet.h).
//
// Throws DataError, which names the file, the line and what is wrong with it.
Level readLevelPicture(
    std::string_view text, std::string_view source, std::vector<PowerUp> powerUps = usualPowerUps());
