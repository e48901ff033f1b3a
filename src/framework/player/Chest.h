#pragma once

#include "data/Record.h"
#include "player/WhiteboardPredefinedId.h"

#include <string>

// What a player gets at once: amounts to add to values of the whiteboard, in the order in which
// they are shown.
struct Chest {
    std::string offerBackofficeId;
    int requiredValue = 0;  // progress of the event that opens it
    FileMap<WhiteboardPredefinedId, int> rewards;
    RECORD(Chest, offerBackofficeId, requiredValue, rewards)
};
