#pragma once

#include "club_pages/ClubMembers.h"
#include "club_pages/ClubPage.h"
#include "popups/OwnedPopup.h"

// The page of a club that the player isn't in, with its members and the button to join it.
class ClubCollection : public ClubPage {
public:
    void UpdateClubInfo(const Clubs::ClubDesc& club);  // shows the club, and asks for its members

protected:
    void begin() override;

private:
    void handleRequested();
    void showClub();
    [[nodiscard]] bool isOwn() const;
    void refreshWayIn();
    void join();
    void changeClubs();

    Clubs::ClubDesc m_club;
    std::unique_ptr<ClubMembers> m_members;
    OwnedPopup m_changeClubPopup;
};
