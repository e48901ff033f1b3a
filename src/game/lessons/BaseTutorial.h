#pragma once

#include "base/Ref.h"

// A lesson of one level, from the moment in which play begins until the level is won or gone.
class BaseTutorial : public Tracked {
public:
    virtual void endWhithWon() = 0;  // what the player has seen by now counts as learnt
    virtual void Start() = 0;
    // Called before the lesson is thrown away. Removes all that it still shows, and lets the player
    // tap freely.
    virtual void onDestroy() = 0;
};
