#pragma once

#include "leagues/Leaderboard.h"
#include "leagues/ListPopup.h"

class LeagueEventController;

// The popup with the list of an event in which the player competes by himself, not with his club.
class LeaderBoardPopup : public ListPopup {
public:
    LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups);

    void Show();
    void askForList();              // called again when the player has come into the list meanwhile
    void ShowCalculatingResults();  // says that the final list is still being made
    void SetLeaderBoardData(const Ranking& ranking, const Leaderboard& board);

private:
    void fillRow(const SceneObject& row, int place, bool mine) const;
    void showHeader(const Leaderboard& board) const;

    LeagueEventController& m_league;
    std::optional<Leaderboard> m_leaderBoardData;
    Ranking m_shown;
};
