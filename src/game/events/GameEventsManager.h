#pragma once

#include "Feature.h"
#include "events/EventSchedule.h"
#include "player/Chest.h"

// What the content says of live events: when each runs, from which level on, and what its chests hold. An event itself is a
// feature that asks here; see WinStreak.
class GameEventsManager : public Feature {
public:
    explicit GameEventsManager(Heart& game);
    void begin() override;

    // None while it doesn't run, and for a player who has not got far enough.
    [[nodiscard]] std::optional<EventSchedule::Running> running(EventType type) const;
    [[nodiscard]] std::optional<EventSchedule::Running> next(EventType type) const;  // that is still to begin
    // The best chest for somebody who has come as far as `value`, if there is one.
    [[nodiscard]] const Chest* getRewardChest(EventType type, int value) const;
    [[nodiscard]] int localNow() const;  // events begin by the player's own clock

private:
    Heart& m_game;
    EventSchedule m_schedule;
    FileMap<EventType, int> m_fromLevel;
    FileMap<EventType, std::vector<Chest>> m_chests;
};
