#pragma once

#include "scene/ComponentType.h"

class Heart;

// Shows the place where the player's level is played, by a template that is named after it.
class LevelPlace : public Component {
public:
    std::string shown;  // the template: "Assets/Bundles/places/{0}"
    RECORD(LevelPlace, shown)

    // The number of the level that the player plays next. The arena's levels are counted on from the story's
    // last one.
    [[nodiscard]] static int nextLevel(const Heart& game);
    [[nodiscard]] static std::string_view nameOf(const Heart& game, int level);

protected:
    void start() override;
};
