#pragma once

#include "club_events/ClubTeamEvent.h"
#include "club_events/Rivals.h"

// An event in which clubs compete: relics, flowers, seashells. A member's points count for the club in which
// he was last seen while the event ran. The place of that club, and mostly his own among its members, decide
// what he gets.
class ClubVsClubController : public ClubTeamEvent {
public:
    using ClubTeamEvent::ClubTeamEvent;

    void checkEventReward() override;
    void onButtonClick() override;
    void OpenLeaderBoardPopup() override { openBoard(); }
    [[nodiscard]] int placementScore() const override { return 1; }

    // How the clubs, and the members of the player's own club, stand in this run of the event. The points
    // that he has by now count already. Empty until the server has sent the lists.
    struct Standing {
        Rivals rivals;
        Ranking clubs, members;
        [[nodiscard]] int clubPoints() const;
    };
    [[nodiscard]] std::optional<Standing> standing() const;
    // The prize for the member at `place` of the club at `clubPlace`.
    [[nodiscard]] Chest prizeFor(int clubPlace, int place, int points) const;
    [[nodiscard]] int coinsFor(int clubPlace, int points) const;  // 0 unless the prize is coins alone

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
