#pragma once

#include "scene/ComponentType.h"

// For each of two texts about the player's data that lie at one place: only the one that is true
// for the servers of the settings is seen.
class PrivacyText : public Component {
public:
    bool whenSent = false;  // this text is for a game that sends data to other machines
    RECORD(PrivacyText, whenSent)

protected:
    void wake() override;
};
