#pragma once

#include "club_events/ClubVsClubController.h"
#include "ui/fwd.h"

// Two lists: the clubs and, on a second page, the members of the player's own club. While the event runs, the
// popup asks the server for new lists again and again.
class ClubVsClubPopup : public ClubListPopup {
public:
    ClubVsClubPopup(Heart& game, ClubVsClubController& event, LeaguePopups& popups);
    ~ClubVsClubPopup() override { ClubVsClubPopup::Hide(); }
    void Show() override;
    void Hide() override;

private:
    void fillList() override;
    void refreshLater();
    [[nodiscard]] Toggle& tab(int page) const;
    void showPage(int page);
    void showAbout() const;
    void showLists() const;
    void showClub() const;
    void fillClub(const SceneObject& row, const TournamentPlayer& shown) const;
    void fillMember(const SceneObject& row, const TournamentPlayer& shown, bool mine) const;

    ClubVsClubController& m_event;
    std::optional<ClubVsClubController::Standing> m_shown;
    int m_updateCallBack = -1;
};
