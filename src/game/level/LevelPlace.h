#pragma once

#include "scene/ComponentType.h"

class Heart;

// Shows the place where the player's level is played: a template whose name holds that of the place.
class LevelPlace : public Component {
public:
    std::string shown;  // "Assets/Bundles/places/{0}"
    RECORD(LevelPlace, shown)

    // Of the level that the player plays next. Where the story's levels end, the arena's go on.
    [[nodiscard]] static int nextLevel(const Heart& game);
    [[nodiscard]] static std::string_view nameOf(const Heart& game, int level);

protected:
    void start() override;
};
