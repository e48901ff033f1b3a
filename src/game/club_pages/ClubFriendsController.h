#pragma once

#include "club_pages/ClubPage.h"
#include "club_pages/FriendMenu.h"

#include <set>

class LongList;

// The page of the player's friends, with ways to find more. He can choose friends to ask them for
// lives, or to send them some, each of them once a day.
class ClubFriendsController : public ClubPage {
protected:
    void begin() override;
    void frame() override;

private:
    enum class friendsTabMode { regular, specialSend, specialRequest };
    void changeMode(friendsTabMode mode);
    void UpdateUI();
    void loadNoFriends() const;
    void loadFriends();
    void loadSpecialMode();
    void showList();
    void fill(const SceneObject& row, std::size_t place) const;
    void pressed(std::size_t place, const std::string& button);
    void handleSelectAll(bool on);
    void showChoice() const;
    void confirm();
    void connect(std::string_view where);
    void finished();
    [[nodiscard]] bool chooses() const { return m_tabMode != friendsTabMode::regular; }

    friendsTabMode m_tabMode{};
    bool m_needUpdate = true;
    std::vector<Friend> m_currentFriendList;
    // Rows above the friends, one for each service that may know more of them.
    std::vector<std::string_view> m_connections;
    std::set<int> m_selectedFriends;
    Ref<LongList> m_list;
    std::unique_ptr<FriendMenu> m_menu;
};
