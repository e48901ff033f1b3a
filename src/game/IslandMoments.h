#pragma once

#include "RankedEvent.h"
#include "level/LevelTypes.h"

#include <string>

// What happens between levels, for whoever wants to hear of it.
struct IslandMoments {
    RankedEvent<int> shown;  // for the how-manieth time
    Event<> hidden;
    Event<> anotherShown;                     // the player has travelled, and is there
    Event<PlayerQuorbOutcome> backFromLevel;  // after the cavern no island is shown
    Event<> playerRenamed;
    Event<const std::string&, int, int> lookBought;  // for a thing there: which one, and what it cost
};
