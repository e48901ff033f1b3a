#pragma once

#include "level/LevelTypes.h"

#include <functional>

class SceneObject;

// Levels that are played for an event bring nothing any more once it is over. Then nothing is sold for them, and nothing taken.
// Whoever plays the event says while they count; all others always do. `scene.shared<EventLevels>()`
//
// Two ask: a running level, through which all passes that it takes (`LevelManager::counts`), and `OpenQuestion`s.
struct EventLevels {
    FileMap<CoreGameType, std::function<bool()>> counting = {};

    [[nodiscard]] bool count(CoreGameType type) const {
        const auto found = counting.find(type);
        return found == counting.end() || found->second();
    }
    // What a popup asks for such levels is over with them, and once it isn't `needed` any more.
    void endQuestion(
        SceneObject& popup, CoreGameType type, std::function<void()> over,
        std::function<bool()> needed = [] { return true; }) const;
};
