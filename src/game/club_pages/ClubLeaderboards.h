#pragma once

#include "club_pages/ClubPage.h"
#include "net/Leaderboards.h"
#include "popups/OwnedPopup.h"
#include "time/Tweens.h"

class LongList;

// The page of the best clubs or players, of the world or of those nearby. The player's own row is
// always in sight. Each row leads to its club.
class ClubLeaderboards : public ClubPage {
protected:
    void begin() override;

private:
    void Refresh();
    void request();
    void askAgain();
    void show(bool failed);
    template <class Entry>
    void showBoard(const Leaderboards::Board<Entry>& board, int ownId);
    void fillClub(const SceneObject& row, const Leaderboards::Club& club) const;
    void fillPlayer(const SceneObject& row, const Leaderboards::Player& player) const;

    bool m_players = false, m_local = false;
    std::unique_ptr<Leaderboards> m_boards;
    Ref<LongList> m_list;
    std::vector<int> m_clubsOfRows;
    TweenId m_nextAsk = noTween;
    OwnedPopup m_infoPopup;
};
