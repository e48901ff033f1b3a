#pragma once

#include "club_events/ClubEventController.h"

// The members of the player's club by their keys, and how far all of them have filled the chest.
class ClubLeaderBoardPopup : public ClubListPopup {
public:
    ClubLeaderBoardPopup(Heart& game, ClubEventController& chest, LeaguePopups& popups);
    void Show() override;

private:
    void fillList() override;
    [[nodiscard]] const EventsBallanceData::ClubData& chests() const;
    void initChestInfoBar() const;
    void setProgress(int keys);
    void playChestAnim();
    void fillRow(const SceneObject& row, const TournamentPlayer& shown) const;

    ClubEventController& m_chest;
    std::optional<ClubEventController::Standing> m_shown;
};
