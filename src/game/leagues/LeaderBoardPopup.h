#pragma once

#include "leagues/Leaderboard.h"
#include "leagues/ListPopup.h"

class LeagueEventController;

// The popup with the list of an event in which the player competes by himself, not with his club.
class LeaderBoardPopup : public ListPopup {
public:
    LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups);

    void Show();
    void askForList() override;
    void ShowCalculatingResults();  // says that the final list is still being made
    void SetLeaderBoardData(Ranking ranking, const Leaderboard& board);

private:
    void showFrame();  // until a list comes, its header shows the league's emblem alone
    void fillRow(const SceneObject& row, int place, bool mine) const;
    void showHeader(const Leaderboard& board, int last) const;  // last: the number of rows

    LeagueEventController& m_league;
    std::optional<Leaderboard> m_leaderBoardData;
};
