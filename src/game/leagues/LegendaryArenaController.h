#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"

class IntroLevelPopup;

// The arena: other levels, for players who have no quest or no level left. A won level brings golden cups,
// by which the player competes as in a league. A new run begins for him only when he has taken the reward
// of the last one.
class LegendaryArenaController : public Feature {
public:
    explicit LegendaryArenaController(Heart& game);
    ~LegendaryArenaController() override;
    void begin() override;

    [[nodiscard]] bool IsActive() const;  // whether the player has no quest or no level left
    void PlayLegendaryArena();

    // Shows how many cups somebody has. Without any, the object is hidden.
    static void SetGoldCups(SceneObject& object, int amount);

private:
    [[nodiscard]] bool runs() const;
    void onNewEvent();
    Heart& m_game;
    std::unique_ptr<IntroLevelPopup> m_levelPopup;
    OwnedPopup m_outOfLives;
};
