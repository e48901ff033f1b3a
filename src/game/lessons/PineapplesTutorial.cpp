/*
 * Lights up the group at (7, 2) and the pineapples, and asks for a tap on that group, which ends
 * the lesson. Without a group there, `askForTap` ends it.
 */
#include "lessons/PineapplesTutorial.h"

#include "catalogue/FallingTypes.h"

void PineapplesTutorial::Start() {
    later(0, [this] {
        const std::vector<Vec2> pair = groupAt({7, 2});
        std::vector<Vec2> bright = pair;
        for (const Slot* slot : board().grid().slots())
            if (slot->m_filledWith && slot->m_filledWith->m_type == PINAPPLE) bright.push_back(slot->m_coord);
        overlay().ShowDarkScreenExcludeSlots(bright);
        askForTap(pair, 0, [this] {
            end();
            achieved("PineappleTutorialCompleted");
        });
    });
}
