#pragma once

#include "friends/GetMoreFriendsPopup.h"

#include "Feature.h"

class ShelfButton;

// The island's button that offers coins for signing in to the social network: from a certain level on, until the player is in, has
// taken them or refused.
class FacebookRequestsAvailability : public Feature {
public:
    explicit FacebookRequestsAvailability(Heart& game);

private:
    void update();

    Heart& m_game;
    int m_level = 0;  // that opens it
    GetMoreFriendsPopup m_popup;
    ShelfButton& m_loginButton;
};
