#pragma once

#include "Feature.h"
#include "platform/FacebookManager.h"
#include "ui/OwnedPopup.h"

// Asks the game's server who of the player's friends elsewhere plays too, whenever those change; and what has happened there is noted
// in the player's state.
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
