#pragma once

#include "friends/Friend.h"
#include "popups/OwnedPopup.h"

class Heart;
class LongList;

// The menu of what the player can do with a friend: invite him to the club, see his club, open his page on
// the games service, and remove him from the list. An entry that isn't possible just now says why.
class FriendMenu : public Tracked {
public:
    explicit FriendMenu(Heart& game) : m_game(game) {}
    void SelectFriend(const Friend& chosen, const LongList& list, std::size_t place);
    [[nodiscard]] bool isOpen() const { return m_subMenu.isOpen(); }

private:
    [[nodiscard]] const char* whyNoInvitation(const Friend& chosen) const;  // null: he can be invited
    void handleRemoveFriend(int playerId);

    Heart& m_game;
    OwnedPopup m_subMenu;
};
