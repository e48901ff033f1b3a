#pragma once

#include "level/LevelTypes.h"

#include "player/Whiteboard.h"

class MonotonicTimer;

// Infinite boosters come with every level for some time, at no cost. To give the player one, add minutes to
// the booster's value in his state. They begin at once, or after the minutes that already run.
class InfiniteBoostersManager : public Tracked {
public:
    InfiniteBoostersManager(Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save);

    [[nodiscard]] int GetInfiniteBoosterRemainingTime(WhiteboardPredefinedId boosterID) const;  // seconds
    [[nodiscard]] bool isActive(WhiteboardPredefinedId boosterID) const {
        return GetInfiniteBoosterRemainingTime(boosterID) > 0;
    }
    // The active boosters that bring a single power-up.
    [[nodiscard]] std::vector<WhiteboardPredefinedId> getActiveSingleBoosters() const;
    [[nodiscard]] BoosterMap getActiveInfiniteBoosters() const;
    void onSwitchToMetagame() { setBoostersTimeout(); }

private:
    void setBoostersTimeout();

    Whiteboard& m_whteboard;
    MonotonicTimer& m_timer;
    std::function<void()> m_save;
};
