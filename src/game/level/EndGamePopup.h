#pragma once

#include "ui/IPopup.h"

struct EndGamePopupResultEventArg {
    enum class Action { Close, EndGame } action;  // plays on, gives up
};

// Asks before a level is given up, because that costs a life.
class EndGamePopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show(std::string_view key);

    Event<const EndGamePopupResultEventArg&> OnResult;
};
