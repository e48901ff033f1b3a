#pragma once

#include "Feature.h"
#include "challenges/ChallengesManager.h"
#include "ui/PopupID.h"

// On the cavern's screen. What opens by itself on the island waits meanwhile, but for one: how far a daily task is. A new task
// can wait, too.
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
