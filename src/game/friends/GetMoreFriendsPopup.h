#pragma once

#include "popups/OwnedPopup.h"

class Heart;

// Offers coins for signing in to the social network, until the player has taken them or refused.
class GetMoreFriendsPopup : public Tracked {
public:
    explicit GetMoreFriendsPopup(Heart& game) : m_game(game) {}
    bool Show();  // false when there is nothing to offer any more

private:
    void payOnce();
    Heart& m_game;
    OwnedPopup m_popup;
};
