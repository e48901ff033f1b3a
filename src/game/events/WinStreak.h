#pragma once

#include "Feature.h"
#include "HeldMoment.h"
#include "ui/OwnedPopup.h"

class GameEventsManager;
class NotificationsManager;
struct Chest;

// A live event: who wins levels in a row finds a chest at the start of the next one, a better one each time, until he loses.
class WinStreak : public Feature {
public:
    explicit WinStreak(Heart& game);
    void begin() override;

    [[nodiscard]] const Chest* reached();  // none, too, when the event doesn't run

private:
    bool isOn();
    void end();
    void openChest(const HeldMoment::GoOn& goOn);
    void planReminders(NotificationsManager& plan);

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    OwnedPopup m_chestBoostersReward;
};
