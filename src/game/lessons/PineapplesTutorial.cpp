#include "lessons/PineapplesTutorial.h"

void PineapplesTutorial::Start() {
    later(0, [this] {
        const std::vector<Vec2> pair = groupAt({7, 2});
        overlay().ShowDarkScreenExcludeSlots(pair);
        askForTap(pair, 0, [this] {
            end();
            achieved("PineappleTutorialCompleted");
        });
    });
}
