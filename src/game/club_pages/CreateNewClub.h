#pragma once

#include "club_pages/ClubPage.h"
#include "clubs/ClubDocuments.h"
#include "ui/OwnedPopup.h"

class KeyBoardPluginComponent;

// Founds a club: its name, what it is like, its badge, who may join. The same page changes the player's own club.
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

    Clubs::Club m_club;  // as it is to be
    OwnedPopup m_selectIconUi;
    bool m_isMine = false;
};
