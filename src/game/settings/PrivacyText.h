#pragma once

#include "scene/ComponentType.h"

// Two texts about the player's data lie at the same place, and each has this component. Only the text that is
// true for the servers in the settings is shown.
class PrivacyText : public Component {
public:
    bool whenSent = false;  // this text is for a game that sends data to other machines
    RECORD(PrivacyText, whenSent)

protected:
    void wake() override;
};
