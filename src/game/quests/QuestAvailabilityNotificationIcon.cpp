#include "quests/QuestAvailabilityNotificationIcon.h"

#include "Engine.h"
#include "platform/DeviceServices.h"
#include "quests/Inventory.h"
#include "quests/QuestsManager.h"

void QuestAvailabilityNotificationIcon::enable() {
    constexpr int allVideos = 3;
    Heart* game = Heart::of(scene());
    const auto* quests = game ? game->feature<QuestsManager>() : nullptr;
    const auto isNew = [game] {
        const bool videos = game->whiteboard.valueOf("WATCH_AD_COUNT") == allVideos &&
                            game->engine.scene.shared<DeviceServices>().videos->available();
        return videos || Inventory(game->assetManager, game->whiteboard).hasNew();
    };
    if (IconGO) IconGO->setActive(quests && (quests->IsAnythingToDo() || isNew()));
}
