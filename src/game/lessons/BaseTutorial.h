#pragma once

#include "base/Ref.h"

// A lesson of one level, from the moment in which play begins until the level is won or gone.
class BaseTutorial : public Tracked {
public:
    virtual void endWhithWon() = 0;  // what the player has seen by now counts as learnt
    virtual void Start() = 0;
    // Comes before the level goes, and ends all that the lesson still shows or holds.
    virtual void onDestroy() = 0;
};
