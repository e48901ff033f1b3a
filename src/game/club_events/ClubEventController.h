#pragma once

#include "club_events/ClubTeamEvent.h"
#include "leagues/Leaderboard.h"
#include "time/Tweens.h"

// The club chest. Every key that a member wins with a level goes into the chest of his club; how full it is, and his place
// among the members, say what he gets. Who has too few keys gets nothing.
class ClubEventController : public ClubTeamEvent {
public:
    using ClubTeamEvent::ClubTeamEvent;

    void checkEventReward() override;
    void onButtonClick() override;
    void OpenLeaderBoardPopup() override;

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
    void onLeaderBoardRecieved(bool isFinal) override;
    void showResults();
    void closeLeaderBoardPopup() override;
    void OpenTournamentRewardPopup() override;
    void addReward(const Chest& chest);

    TweenId m_closeDescr = noTween;
};
