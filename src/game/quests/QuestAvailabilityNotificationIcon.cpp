#include "quests/QuestAvailabilityNotificationIcon.h"

#include "quests/Inventory.h"
#include "quests/QuestsManager.h"
#include "videos/WatchAdsManager.h"

// The mark may change while the player looks at the island, since new videos may arrive then.
void QuestAvailabilityNotificationIcon::start() {
    if (Heart* game = Heart::of(scene()))
        game->whiteboard.GetData("WATCH_AD_COUNT")
            ->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { enable(); });
}

void QuestAvailabilityNotificationIcon::enable() {
    Heart* game = Heart::of(scene());
    const auto* quests = game ? game->feature<QuestsManager>() : nullptr;
    const auto isNew = [game] {
        const auto* videos = game->feature<WatchAdsManager>();
        return (videos && videos->hasAllForCoins()) ||
               Inventory(game->assetManager, game->whiteboard).hasNew();
    };
    const bool present = quests && quests->isChapterDone();
    if (Present) Present->setActive(present);
    if (IconGO) IconGO->setActive(quests && !present && (quests->IsAnythingToDo() || isNew()));
}
