#pragma once

#include "data/Record.h"
#include "player/WhiteboardPredefinedId.h"

#include <string>

// What a player gets at once: amounts to add to values of the whiteboard, in the order in which they
// are shown.
struct Chest {
    std::string offerBackofficeId;
    int requiredValue = 0;  // the event's progress at which the chest opens
    FileMap<WhiteboardPredefinedId, int> rewards;
    RECORD(Chest, offerBackofficeId, requiredValue, rewards)
};
