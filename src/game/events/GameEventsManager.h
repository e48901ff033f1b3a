#pragma once

#include "Feature.h"
#include "events/EventSchedule.h"
#include "player/Utils.h"
#include "ui/OwnedPopup.h"

class NotificationsManager;

// Events that run for some days. There is one so far, the win streak: who wins levels in a row finds a chest at the start
// of the next one, a better one each time, until he loses.
class GameEventsManager : public Feature {
public:
    explicit GameEventsManager(Heart& game);

    // The best one that the player has reached in an event that runs now; none when there is none.
    [[nodiscard]] const Chest* getRewardChest(EventType type);

private:
    bool checkWinStreak();
    void endStreak();
    void openChest(const HeldMoment::GoOn& goOn);
    [[nodiscard]] int localNow() const;  // events begin by the player's own clock
    void planReminders(NotificationsManager& plan);

    Heart& m_game;
    EventSchedule m_schedule;
    int m_fromLevel;
    std::vector<Chest> m_chests;
    OwnedPopup m_chestBoostersReward;
};
