#pragma once

#include "level/LevelTypes.h"

#include <functional>

// Levels that are played for an event bring nothing any more once it is over. Then nothing is sold for them, and nothing taken.
// Whoever plays the event says while they count; all others always do. `scene.shared<EventLevels>()`
struct EventLevels {
    FileMap<CoreGameType, std::function<bool()>> counting = {};

    [[nodiscard]] bool count(CoreGameType type) const {
        const auto found = counting.find(type);
        return found == counting.end() || found->second();
    }
};
