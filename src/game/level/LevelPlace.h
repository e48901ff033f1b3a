#pragma once

#include "scene/ComponentType.h"

// Shows the place where the player's level is played: a template whose name holds that of the place.
class LevelPlace : public Component {
public:
    std::string shown;  // "Assets/Bundles/places/{0}"
    RECORD(LevelPlace, shown)

protected:
    void start() override;
};
