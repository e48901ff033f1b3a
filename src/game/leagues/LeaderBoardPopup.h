#pragma once

#include "leagues/Leaderboard.h"
#include "ui/IPopup.h"

class Heart;
class LeagueEventController;
class LeaguePopups;

struct LeaderBoardPopupResultEventArg {
    enum class Action { Close } action = Action::Close;
};

// The list in which the player competes, with his own row always in sight. It comes from the server a moment after the
// popup; without a connection, or while he isn't in a list, the popup says so.
class LeaderBoardPopup : public IPopup {
public:
    LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups);
    ~LeaderBoardPopup() override { LeaderBoardPopup::Hide(); }

    void Show();
    void askForList();              // also when he has come into it meanwhile
    void ShowCalculatingResults();  // no list will come: it is being made
    void SetLeaderBoardData(const Ranking& ranking, const Leaderboard& board);
    void Hide() override;
    Event<const LeaderBoardPopupResultEventArg&> OnResult;

private:
    bool createUI();  // whether there is a list to be had
    void fillRow(const SceneObject& row, std::size_t place) const;
    void showHeader(const Leaderboard& board) const;

    Heart& m_game;
    LeagueEventController& m_league;
    LeaguePopups& m_popups;
    std::vector<TournamentPlayer> m_rows;
    std::optional<std::size_t> m_owner;
    std::optional<Leaderboard> m_leaderBoardData;
    int m_timeOutCallbackID = -1;
};
