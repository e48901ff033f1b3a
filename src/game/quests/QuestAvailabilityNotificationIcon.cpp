#include "quests/QuestAvailabilityNotificationIcon.h"

#include "quests/QuestsManager.h"

void QuestAvailabilityNotificationIcon::enable() {
    const Heart* game = Heart::of(scene());
    const auto* quests = game ? game->feature<QuestsManager>() : nullptr;
    if (IconGO) IconGO->setActive(quests && quests->IsAnythingToDo());
}
