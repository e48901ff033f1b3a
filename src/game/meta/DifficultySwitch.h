#pragma once

#include "scene/ComponentType.h"

// Shows the one of its objects that fits the next level: the first for a normal one, the second for a
// hard one.
class DifficultySwitch : public Component {
public:
    std::vector<Ref<SceneObject>> objects;
    int offset = 0;  // how many levels before the current one it looks at

    void updateDifficulty();
    RECORD(DifficultySwitch, objects, offset)

protected:
    void wake() override { updateDifficulty(); }
};
