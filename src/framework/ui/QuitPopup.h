#pragma once

#include "ui/IPopup.h"

struct QuitPopupResultEventArg {
    enum class Action { Yes, No } action;
};

// Asks before the game is left.
class QuitPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();

    Event<const QuitPopupResultEventArg&> OnResult;
};
