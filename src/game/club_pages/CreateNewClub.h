#pragma once

#include "club_pages/ClubPage.h"
#include "clubs/ClubDocuments.h"
#include "popups/OwnedPopup.h"

class KeyBoardPluginComponent;

// The page that founds a club: its name, its description, its badge, who may join. It also changes the
// player's own club.
class CreateNewClub : public ClubPage {
public:
    void setMyClub(const Clubs::Club& club);

protected:
    void begin() override;

private:
    void setLevel(int level);
    void setPrivate(bool isPrivate);
    void setIcon(const std::string& icon);
    void chooseIcon();
    void finish();
    [[nodiscard]] KeyBoardPluginComponent& field(std::string_view name) const;

    Clubs::Club m_club;  // as the player wants it to be
    OwnedPopup m_selectIconUi;
    bool m_isMine = false;
};
