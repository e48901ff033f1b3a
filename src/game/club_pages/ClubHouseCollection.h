#pragma once

#include "club_pages/ClubMembers.h"
#include "club_pages/ClubPage.h"
#include "popups/OwnedPopup.h"

// The page of the player's own club and its members. Members with a higher role can raise, lower and remove
// those below them.
class ClubHouseCollection : public ClubPage {
protected:
    void begin() override;
    void frame() override;

private:
    void handleChangeClub();
    void UpdateClubData();
    void showInfo(bool info) const;
    void onSelectPlayer(const Clubs::Player& player, std::size_t place);

    std::unique_ptr<ClubMembers> m_members;
    std::vector<std::string> m_gamesFriends;  // the ids of the player's friends on the games service
    OwnedPopup m_subMenu;
    bool m_needUpdate = true;
};
