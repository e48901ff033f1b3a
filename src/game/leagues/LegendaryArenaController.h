#pragma once

#include "Feature.h"
#include "ui/OwnedPopup.h"

class IntroLevelPopup;

// The arena: other levels, for those who have no quest or no level left. Whoever wins one gets golden cups, by which he
// competes like in a league. It begins for a player once he has come so far, and has taken his last reward there.
class LegendaryArenaController : public Feature {
public:
    explicit LegendaryArenaController(Heart& game);
    ~LegendaryArenaController() override;
    void begin() override;

    [[nodiscard]] bool IsActive() const;  // he has come so far
    void PlayLegendaryArena();

    // How many cups somebody has, on an object that is there only for those who have some.
    static void SetGoldCups(SceneObject& object, int amount);

private:
    [[nodiscard]] bool runs() const;
    void onNewEvent();
    Heart& m_game;
    std::unique_ptr<IntroLevelPopup> m_levelPopup;
    OwnedPopup m_outOfLives;
};
