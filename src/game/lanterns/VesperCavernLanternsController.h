#pragma once

#include "club_pages/ClubPage.h"
#include "friends/Friend.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <set>

class Lanterns;
class LongList;
class SignInService;

// The page of the Vesper Cavern's lanterns, which its levels cost instead of lives. Shows the gifts, each of
// which lights one lantern, and ways to get more. The player can ask his whole club, or chosen friends.
class VesperCavernLanternsController : public ClubPage {
protected:
    void begin() override;
    void frame() override;

private:
    void listen();
    void showLanterns() const;
    void UpdateContent() const;
    void showButtons() const;
    void handleAcceptLantern(std::size_t place);
    void handleRefillLanternsClicked();
    void askClub();
    void connect(bool toGames);

    void loadSpecialMode();
    void closePopup() {
        m_specialMode = false;
        m_needUpdate = true;
    }
    void showFriends();
    void showChoice() const;
    void ask();

    void finished();
    void setWaiting(bool waits) const;
    [[nodiscard]] Lanterns& lanterns() const;

    Ref<LongList> m_gifts, m_friends;
    bool m_needUpdate = true;
    bool m_specialMode = false;  // the player is choosing friends
    std::vector<Friend> m_currentFriendList;
    std::set<int> m_leftOut;  // friends whom the player doesn't want to ask
    Seconds m_startTime = 0, m_chatUpdateTime = 0;
};
