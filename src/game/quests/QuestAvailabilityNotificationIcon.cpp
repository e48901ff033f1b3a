#include "quests/QuestAvailabilityNotificationIcon.h"

#include "Engine.h"
#include "platform/DeviceServices.h"
#include "quests/Inventory.h"
#include "quests/QuestsManager.h"

// Videos come back while the player looks at the island.
void QuestAvailabilityNotificationIcon::start() {
    if (Heart* game = Heart::of(scene()))
        game->whiteboard.GetData("WATCH_AD_COUNT")
            ->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { enable(); });
}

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
