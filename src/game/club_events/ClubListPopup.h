#pragma once

#include "clubs/Clubs.h"
#include "leagues/ListPopup.h"

class ClubTeamEvent;

// The list of an event of clubs. Who is in none any more sees that instead, and a way to another one.
class ClubListPopup : public ListPopup {
public:
    ClubListPopup(Heart& game, ClubTeamEvent& event, LeaguePopups& popups);
    virtual void Show();
    void showList();  // as it is known by now; of results only the last one

protected:
    virtual void fillList() = 0;  // if it is known
    [[nodiscard]] bool isOut() const { return m_isOut; }
    void showRole(const SceneObject& row, Clubs::Roles role) const;

    ClubTeamEvent& m_team;
    Clubs::Clubs& m_clubs;

private:
    void checkKickedOut();
    bool m_isOut = false;
};
