#pragma once

#include "RankedEvent.h"
#include "level/LevelTypes.h"

// What happens between levels, for whoever wants to hear of it.
struct IslandMoments {
    RankedEvent<int> shown;  // for the how-manieth time
    Event<> hidden;
    Event<PlayerQuorbOutcome> backFromLevel;  // after the cavern no island is shown
    Event<> playerRenamed;
};
