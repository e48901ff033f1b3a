#pragma once

#include "player/LivesGenerator.h"
#include "player/PurchaseManager.h"

// Where components in templates find the player's state. The game fills this in when it begins; once the game
// is gone, all of it is null.
struct PlayerState {
    Ref<Whiteboard> whiteboard;
    Ref<MonotonicTimer> clock;
    Ref<LivesGenerator> livesGenerator;
    Ref<LanternsGenerator> lanternsGenerator;
    Ref<PurchaseManager> purchaseManager;
    // How many seconds the cavern stays open, where lanterns are used. Unset: there is no limit.
    std::function<int()> cavernTimeLeft;
    Event<bool> OnInfiniteLivesChange;  // whether they run now
};
