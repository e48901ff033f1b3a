#pragma once

#include "Feature.h"
#include "platform/FacebookManager.h"
#include "popups/OwnedPopup.h"

// Asks the game's server which of the player's friends on other services play, too, whenever those
// friends change. Notes in the player's state what he has sent them.
class FriendsManager : public Feature {
public:
    explicit FriendsManager(Heart& game) : m_game(game) {}
    void begin() override;
    void requestFriendsData();

private:
    void askFirst();
    void meetNewFriends();
    void keepProfile();
    void noteSent(const FacebookManager::Sent& sent);
    void sayNotConnected(const std::string& reason);
    [[nodiscard]] FacebookManager& facebook() const;

    Heart& m_game;
    OwnedPopup m_notConnected;
};
