#pragma once

#include "club_pages/ClubPage.h"
#include "clubs/ClubDocuments.h"

class KeyBoardPluginComponent;
class LongList;

// Clubs that the player may join, for who has none.
class RandomClubFind : public ClubPage {
protected:
    void begin() override;

private:
    void show();
    void askAgain();
};

// Clubs by their name. Who comes back from one of them finds what he was looking for.
class ClubSearchCollection : public ClubPage {
protected:
    void begin() override;

private:
    void search();
    void show();
    Ref<KeyBoardPluginComponent> m_name;
};

// From which level on the player has a club, and how far it is until then.
class ClubsNotOpenYet : public ClubPage {
protected:
    void begin() override;
};
