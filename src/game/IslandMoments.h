#pragma once

#include "RankedEvent.h"
#include "level/LevelTypes.h"

#include <string>

// Events that happen between levels.
struct IslandMoments {
    RankedEvent<int> shown;  // the island is shown; the number counts how often so far
    Event<> hidden;
    Event<> anotherShown;                     // the player has arrived on another island
    Event<PlayerQuorbOutcome> backFromLevel;  // also after a level of the cavern, when no island is shown
    Event<> playerRenamed;
    Event<const std::string&, int, int> lookBought;  // the thing, the number of its new look, the price
};
