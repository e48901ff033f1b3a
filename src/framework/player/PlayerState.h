#pragma once

#include "player/LivesGenerator.h"
#include "player/PurchaseManager.h"

// Where components in templates find the player's state. The game fills this in when it begins; once it is gone, all of
// it reads as none.
struct PlayerState {
    Ref<Whiteboard> whiteboard;
    Ref<MonotonicTimer> clock;
    Ref<LivesGenerator> livesGenerator;
    Ref<LanternsGenerator> lanternsGenerator;
    Ref<PurchaseManager> purchaseManager;
    // Seconds in which lanterns are still good for something; none: no end.
    std::function<int()> cavernTimeLeft;
    Event<bool> OnInfiniteLivesChange;  // whether they run now
};
