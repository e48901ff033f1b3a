#pragma once

#include "club_pages/ClubPage.h"
#include "friends/Friend.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <set>

class Lanterns;
class LongList;
class SignInService;

// In the popup of lanterns, which stand for lives in the cavern: gifts that light one each, and ways to more of them. The club is
// asked as a whole; of his friends the player chooses whom to ask.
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
    bool m_specialMode = false;  // he chooses friends
    std::vector<Friend> m_currentFriendList;
    std::set<int> m_leftOut;  // all others are asked
    Seconds m_startTime = 0, m_chatUpdateTime = 0;
};
