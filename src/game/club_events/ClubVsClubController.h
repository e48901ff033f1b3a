#pragma once

#include "club_events/ClubTeamEvent.h"
#include "club_events/Rivals.h"

// An event in which clubs compete: relics, flowers, seashells. What a member brings counts for the club in which he was last
// seen while it ran; the place of that club, and mostly his own among its members, say what he gets.
class ClubVsClubController : public ClubTeamEvent {
public:
    using ClubTeamEvent::ClubTeamEvent;

    void checkEventReward() override;
    void onButtonClick() override;
    void OpenLeaderBoardPopup() override { openBoard(); }
    [[nodiscard]] int placementScore() const override { return 1; }

    // The clubs and the members of his own in this run, with what he himself has by now; none: the server hasn't told them yet.
    struct Standing {
        Rivals rivals;
        Ranking clubs, members;
        [[nodiscard]] int clubPoints() const;
    };
    [[nodiscard]] std::optional<Standing> standing() const;
    // What it brings a member at this place of a club that has come in at that one.
    [[nodiscard]] Chest prizeFor(int clubPlace, int place, int points) const;
    [[nodiscard]] int coinsFor(int clubPlace, int points) const;  // where the prize is nothing else

private:
    void onNewEvent() override;
    void onValueChanged() override;
    void onLeaderBoardRecieved(bool isFinal) override;
    void closeLeaderBoardPopup() override;
    void OpenAnnouncementPopup() override;
    void OpenTournamentRewardPopup() override;
    void openBoard();
    void showPrize(int clubPlace, int place, int points);
    [[nodiscard]] bool isInHisClub() const;
    [[nodiscard]] bool knowsPlayer() const;  // online, and the server has said how he stands

    bool m_isNew = false, m_prizeWaits = false;
};
