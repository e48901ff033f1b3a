#pragma once

#include "clubs/Clubs.h"
#include "leagues/ListPopup.h"

class ClubTeamEvent;

// The list of an event of clubs. A player who is no longer in a club is told so instead, and shown the way to
// another one.
class ClubListPopup : public ListPopup {
public:
    ClubListPopup(Heart& game, ClubTeamEvent& event, LeaguePopups& popups);
    virtual void Show();
    void askForList() override;
    void showList();  // shows what is known of the list; after the event, only the final one

protected:
    virtual void fillList() = 0;  // does nothing until the list is known
    [[nodiscard]] bool isOut() const { return m_isOut; }
    void showRole(const SceneObject& row, Clubs::Roles role) const;

    ClubTeamEvent& m_team;
    Clubs::Clubs& m_clubs;

private:
    void checkKickedOut();
    bool m_isOut = false;
};
