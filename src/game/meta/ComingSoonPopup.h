#pragma once

#include "ui/IPopup.h"

struct ComingSoonPopupResultEventArg {
    enum class Action { Play, PlayLegendaryArena, PlayQuests, Close } action;
};

// Thanks a player who has won every level there is, and says that more are on their way.
class ComingSoonPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show();

    Event<const ComingSoonPopupResultEventArg&> OnResult;
};
