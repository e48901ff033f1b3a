#pragma once

#include "club_pages/ClubPage.h"
#include "clubs/ClubDocuments.h"

class KeyBoardPluginComponent;
class LongList;

// The page of clubs to join, for a player without one.
class RandomClubFind : public ClubPage {
protected:
    void begin() override;

private:
    void show();
    void askAgain();
};

// The page that finds clubs by their name. A player who comes back from one of them finds his last
// search again.
class ClubSearchCollection : public ClubPage {
protected:
    void begin() override;

private:
    void search();
    void show();
    Ref<KeyBoardPluginComponent> m_name;
};

// Tells from which level on clubs are open, and how far the player is.
class ClubsNotOpenYet : public ClubPage {
protected:
    void begin() override;
};
