#pragma once

#include "club_events/ClubTeamEvent.h"
#include "leagues/LeaguePopups.h"

// The events that the members of a club play together, one for each row of `ClubEventRow.cpp`.
class ClubEvents : public Feature {
public:
    explicit ClubEvents(Heart& game);
    void begin() override;

    [[nodiscard]] ClubTeamEvent& of(EventType event) const;

private:
    void onChangeState();

    Heart& m_game;
    LeaguePopups m_popups;
    std::vector<std::unique_ptr<ClubTeamEvent>> m_events;
    bool m_metState = false;
};
