#pragma once

#include "leagues/LeagueEventController.h"
#include "leagues/LeaguePopups.h"

// The events in which players compete for a place: one controller for each row of `LeagueRow.cpp`.
class Leagues : public Feature {
public:
    explicit Leagues(Heart& game);
    void begin() override;

    [[nodiscard]] LeagueEventController& of(EventType event) const;

private:
    LeaguePopups m_popups;
    std::vector<std::unique_ptr<LeagueEventController>> m_leagues;
};
