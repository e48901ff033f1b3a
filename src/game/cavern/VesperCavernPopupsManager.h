#pragma once

#include "Feature.h"
#include "challenges/ChallengesManager.h"
#include "popups/PopupID.h"

// Shows progress in a daily task on the cavern's screen. New tasks, and popups that open by themselves, wait
// until the player is back on the island.
class VesperCavernPopupsManager : public Component {
protected:
    void frame() override {
        const Heart* game = Heart::of(scene());
        auto* tasks = game ? game->feature<ChallengesManager>() : nullptr;
        if (!tasks || tasks->AutoOpenPopupID() != PopupID::ChallengeNotification ||
            tasks->getCurrentChallengeValue() == 0 || !game->popups.IsEmpty())
            return;
        tasks->SetAutoOpenPopupID(PopupID::None);
        tasks->CreateNotification();
    }
};
