#pragma once

#include "club_events/ClubTeamEvent.h"
#include "leagues/Leaderboard.h"

class ClubLeaderBoardPopup;

// The club chest. Every key that a member wins with a level goes into the chest of his club; how full it is, and his place
// among the members, say what he gets. Who has too few keys gets nothing.
class ClubEventController : public ClubTeamEvent {
public:
    using ClubTeamEvent::ClubTeamEvent;

    void checkEventReward() override;
    void onButtonClick() override;
    void OpenLeaderBoardPopup() override;
    void RequestLeaderBoard() override;
    void begin() override;

    // The members of his club in this run, with the keys that he has by now; none: the server hasn't told them yet.
    struct Standing {
        Clubs::Leaderboard board;
        Ranking ranking;
        int clubKeys = 0;
    };
    [[nodiscard]] std::optional<Standing> standing() const;

private:
    [[nodiscard]] bool mayBegin() const override { return ClubTeamEvent::mayBegin() && m_clubs.isInClub(); }
    void onValueChanged() override;
    void onLeaderBoardRecieved();
    void showResults();
    void closeLeaderBoardPopup();
    void OpenTournamentRewardPopup() override;
    void addReward(const Chest& chest);

    std::optional<int> m_asked;  // for the list of this run
    OwnedPopup m_leaderBoardPopup;
    Ref<ClubLeaderBoardPopup> m_board;  // while it is open
    TweenId m_closeDescr = noTween;
};
