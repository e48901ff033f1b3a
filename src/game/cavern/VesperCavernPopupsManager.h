#pragma once

#include "Feature.h"
#include "challenges/ChallengesManager.h"
#include "ui/PopupID.h"

// Shows news on the cavern's screen. Popups that open by themselves on the island wait until the
// player is back there; only progress in a daily task is told here. A new task waits, too.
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
