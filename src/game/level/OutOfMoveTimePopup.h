#pragma once

#include "level/LevelTypes.h"
#include "popups/IPopup.h"
#include "ui/fwd.h"

struct OutOfMoveTimePopupResultEventArg {
    enum class Action { PlayOn, Close } action;
};

// Offers more moves when none are left, from the second time on with power-ups. The level's goals stand out
// beside it, so that the player sees what is missing.
class OutOfMoveTimePopup : public IPopup {
public:
    OutOfMoveTimePopup(AssetManager& assets, LevelContinueState state) : IPopup(assets), m_state(state) {}
    ~OutOfMoveTimePopup() override { hideGoals(); }
    void Show(std::string_view key);
    void Hide() override;

    Event<const OutOfMoveTimePopupResultEventArg&> OnResult;

private:
    void showOffer() const;
    void showGoals();
    void hideGoals();

    LevelContinueState m_state;
    Ref<Canvas> m_goals;  // lifts the level's goals above the popup
};
