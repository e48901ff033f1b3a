#pragma once

#include "club_events/ClubVsClubController.h"

// How clubs stand against each other and, on the other page, the members of the player's own. While the event runs it is
// asked for again and again.
class ClubVsClubPopup : public ClubListPopup {
public:
    ClubVsClubPopup(Heart& game, ClubVsClubController& event, LeaguePopups& popups);
    ~ClubVsClubPopup() override { ClubVsClubPopup::Hide(); }
    void Show() override;
    void Hide() override;
    void showList() override;

private:
    void refreshLater();
    void showPage();
    void showClub() const;
    void fillRow(const SceneObject& row, const TournamentPlayer& shown) const override;
    void fillClub(const SceneObject& row, const TournamentPlayer& shown) const;
    void fillMember(const SceneObject& row, const TournamentPlayer& shown) const;

    ClubVsClubController& m_event;
    std::optional<ClubVsClubController::Standing> m_shown;
    bool m_members = false;  // else the clubs
    int m_updateCallBack = -1;
};
