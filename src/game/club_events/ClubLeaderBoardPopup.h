#pragma once

#include "club_events/ClubEventController.h"
#include "leagues/ListPopup.h"

// The members of the player's club by their keys, and how far all of them have filled the chest.
class ClubLeaderBoardPopup : public ListPopup {
public:
    ClubLeaderBoardPopup(Heart& game, ClubEventController& chest, LeaguePopups& popups);
    void Show();
    void SetLeaderBoardData(const ClubEventController::Standing& standing);

private:
    [[nodiscard]] const EventsBallanceData::ClubData& chests() const;
    void initChestInfoBar() const;
    void setProgress(int keys);
    void playChestAnim();
    void showKickedOut();
    void fillRow(const SceneObject& row, const TournamentPlayer& shown) const override;

    ClubEventController& m_chest;
    Clubs::Clubs& m_clubs;
    std::optional<ClubEventController::Standing> m_shown;
};
