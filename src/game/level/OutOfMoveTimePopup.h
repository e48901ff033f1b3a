#pragma once

#include "level/LevelTypes.h"
#include "ui/IPopup.h"
#include "ui/fwd.h"

struct OutOfMoveTimePopupResultEventArg {
    enum class Action { PlayOn, Close } action;
};

// Offers more moves when there are none left, and power-ups with them from the second time on. What is missing for the
// goals stands out beside it.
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
    Ref<Canvas> m_goals;  // lifts those of the level above the popup
};
