#pragma once

#include "Feature.h"

// The island as the heart of the game knows it: the screen between levels. It is built in three
// steps: the island itself while the game loads; its regions and its camera when the game starts; the rest
// before it is first shown.
class Island : public Applicant {
public:
    static std::unique_ptr<Island> make(Heart& game, int startIsland);

    virtual void CreateRegionsAndCamera() = 0;
    // Makes the next part of the island, which sleeps until `InitOnce`. Returns false when no part is left
    // to make.
    virtual bool prepareNextPart() = 0;
    virtual void InitOnce() = 0;
    virtual void SetActive(bool active) = 0;  // hides it while a level is played
    [[nodiscard]] virtual bool isMetaGameActive() const = 0;
    [[nodiscard]] virtual int LastDiscoveredIsland() const = 0;

    [[nodiscard]] virtual std::string_view music() const = 0;

    virtual void ForceShowMetaUI() = 0;
    virtual void ForceHideMetaUI() = 0;
    virtual void DisableIdleAnimation() = 0;
    virtual void EnableIdleAnimation() = 0;
    virtual void ShowWinLoseAnimation(PlayerQuorbOutcome outcome) = 0;

    // Whether a scene of the story plays. Nothing is saved meanwhile.
    [[nodiscard]] virtual bool IsPlayingQuest() const = 0;
    // Whether the story's first scene hasn't played yet. Until then the player can't leave the game.
    [[nodiscard]] virtual bool IsNeedToPlayFirstCinema() const = 0;
};
