#pragma once

#include "scene/ComponentType.h"

// On each of two texts about the player's data that lie at one place: the one that is true for the
// servers of the settings is seen.
class PrivacyText : public Component {
public:
    bool whenSent = false;  // true where somebody learns of the player who isn't on his own machine
    RECORD(PrivacyText, whenSent)

protected:
    void wake() override;
};
