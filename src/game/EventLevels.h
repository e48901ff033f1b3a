#pragma once

#include "level/LevelTypes.h"

#include <functional>

class SceneObject;

// Tells which kinds of levels still count. Once an event is over, its levels bring the player nothing; so
// nothing is sold for them, or taken from him. The event's feature says in `counting` whether the event still
// runs. Kinds without an entry always count. The scene holds one:
// `scene.shared<EventLevels>()`.
//
// A running level asks before it takes anything (`LevelManager::counts`), and so do open popups that offer
// something for a level.
struct EventLevels {
    FileMap<CoreGameType, std::function<bool()>> counting = {};

    [[nodiscard]] bool count(CoreGameType type) const {
        const auto found = counting.find(type);
        return found == counting.end() || found->second();
    }
    // Watches an open popup that offers something for a level. Calls `over`, which closes the popup, once
    // levels of this kind no longer count or `needed` returns false.
    void endQuestion(
        SceneObject& popup, CoreGameType type, std::function<void()> over,
        std::function<bool()> needed = [] { return true; }) const;
};
