#pragma once

#include "leagues/Leaderboard.h"
#include "leagues/ListPopup.h"

class LeagueEventController;

// The popup of the list in which the player competes by himself.
class LeaderBoardPopup : public ListPopup {
public:
    LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups);

    void Show();
    void askForList();              // also when he has come into the list meanwhile
    void ShowCalculatingResults();  // the list is being made, so none will come now
    void SetLeaderBoardData(const Ranking& ranking, const Leaderboard& board);

private:
    void fillRow(const SceneObject& row, int place, bool mine) const;
    void showHeader(const Leaderboard& board) const;

    LeagueEventController& m_league;
    std::optional<Leaderboard> m_leaderBoardData;
    Ranking m_shown;
};
