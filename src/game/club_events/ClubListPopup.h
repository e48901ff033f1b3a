#pragma once

#include "clubs/Clubs.h"
#include "leagues/ListPopup.h"

class ClubTeamEvent;

// The list of an event of clubs. Who is in none any more sees that instead, and a way to another one.
class ClubListPopup : public ListPopup {
public:
    ClubListPopup(Heart& game, ClubTeamEvent& event, LeaguePopups& popups);
    virtual void Show();
    virtual void showList() = 0;  // as it is known by now, if it is

protected:
    [[nodiscard]] bool isOut() const { return m_isOut; }
    void showRole(const SceneObject& row, Clubs::Roles role) const;

    ClubTeamEvent& m_team;
    Clubs::Clubs& m_clubs;

private:
    void checkKickedOut();
    bool m_isOut = false;
};
