#pragma once

#include "level/LevelTypes.h"

#include <functional>

class SceneObject;

// Which kinds of levels still count. A level that is played for an event brings nothing once the
// event is over; then nothing is sold for it, and nothing taken. Whoever runs the event says in
// `counting` whether it goes on; all other kinds always count. The scene holds one:
// `scene.shared<EventLevels>()`.
//
// It is asked by a running level, for all that the level takes (`LevelManager::counts`), and by
// open questions.
struct EventLevels {
    FileMap<CoreGameType, std::function<bool()>> counting = {};

    [[nodiscard]] bool count(CoreGameType type) const {
        const auto found = counting.find(type);
        return found == counting.end() || found->second();
    }
    // Ends the popup's question, by `over`, once levels of this kind no longer count or it isn't
    // `needed` any more.
    void endQuestion(
        SceneObject& popup, CoreGameType type, std::function<void()> over,
        std::function<bool()> needed = [] { return true; }) const;
};
