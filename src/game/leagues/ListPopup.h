#pragma once

#include "leagues/Leaderboard.h"
#include "time/Clock.h"
#include "ui/IPopup.h"

class Heart;
class LeaguePopups;
class ListedEvent;

struct LeaderBoardPopupResultEventArg {
    enum class Action { Close, JoinClub } action = Action::Close;
};

// The list of an event in which players or clubs stand side by side, with the time that is left. It comes from the server a
// moment after the popup; without a connection, or while there is none, the popup says so. The player's own row is always in
// sight.
class ListPopup : public IPopup {
public:
    ListPopup(Heart& game, ListedEvent& event, LeaguePopups& popups);
    ~ListPopup() override { ListPopup::Hide(); }
    void Hide() override;
    void showTime() const;  // that is left, or that there are results
    Event<const LeaderBoardPopupResultEventArg&> OnResult;

protected:
    bool createUI(bool listed);  // whether there is a list to be had
    void waitForList(Seconds patience);
    void listCame();
    void showRows() { showRows(rowsOfEvent()); }
    void showRows(std::string_view rows);  // what the templates of its rows begin with
    virtual void fillRow(const SceneObject& row, const TournamentPlayer& shown) const;

    Heart& m_game;
    ListedEvent& m_event;
    LeaguePopups& m_popups;
    std::vector<TournamentPlayer> m_rows;
    std::optional<std::size_t> m_owner;

private:
    [[nodiscard]] std::string_view rowsOfEvent() const;
    int m_timeOutCallbackID = -1;
};
