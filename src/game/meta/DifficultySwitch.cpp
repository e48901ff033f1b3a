#include "meta/DifficultySwitch.h"

#include "Feature.h"
#include "widgets/Parts.h"

void DifficultySwitch::updateDifficulty() {
    const Heart* game = Heart::of(scene());
    if (!game) return;
    const Levels& levels = game->levels;
    const int difficulty =
        levels.getCurrentLevelDifficulty(levels.getCurrentLevelID(CoreGameType::Regular) - offset);
    for (std::size_t i = 0; i < objects.size(); ++i)
        if (objects[i]) {
            objects[i]->setActive(static_cast<int>(i) == difficulty);
            // No level is announced when none is left.
            showPart(*objects[i], "Level", !levels.NoMoreLevels());
        }
}
