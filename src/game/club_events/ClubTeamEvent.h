#pragma once

#include "club_events/ClubEventRow.h"
#include "clubs/Clubs.h"
#include "leagues/ListedEvent.h"
#include "time/Tweens.h"
#include "ui/OwnedPopup.h"

// An event that the members of a club play together. The server of clubs keeps its list; who has won what is found out from
// that once the event is over.
class ClubTeamEvent : public ListedEvent {
public:
    ClubTeamEvent(Heart& game, const ClubEventRow& row, LeaguePopups& popups);
    void begin() override;
    void onSwitchMetagame(int times);     // the island is shown again; 0: for the first time
    virtual void checkEventReward() = 0;  // the server has said for the first time how the player stands
    virtual void RequestLeaderBoard() = 0;

protected:
    void onNewEvent() override;
    void onEventStart() override;
    void onEventFinish() override;
    [[nodiscard]] virtual bool mayBegin() const;  // for this player

    [[nodiscard]] bool AvailableForPlayer() const;  // the server says that he is in a club
    void openOutOfClubPopup();
    void findClub() const;

    const ClubEventRow& m_clubRow;
    Clubs::Clubs& m_clubs;

private:
    void setEventValidClub();
    void refreshBeforeFinish();
    void checkCloseEvent();

    int m_refresh = -1;
    OwnedPopup m_outOfClub;
};
