#include "quests/WatchAdsQuestStrip.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "quests/QuestsManager.h"
#include "videos/WatchAdsManager.h"
#include "widgets/ClickButton.h"

void WatchAdsQuestStrip::start() {
    Heart* const game = Heart::of(scene());
    auto* const videos = game ? game->feature<WatchAdsManager>() : nullptr;
    if (!videos || !videos->IsQuestWatchAdCountExist()) return;
    const SceneObject* const card =
        game->assetManager.instantiate("Assets/Bundles/Quest/questStripes/QuestHolder03", &object());
    auto* const button = card ? card->getBelow<ClickButton>() : nullptr;
    if (!button) return;
    videos->OnWatch(AdSource::QuestsWindow, false);
    button->OnClick.connect(*this, [game, videos] {
        game->ConnectionChecker_.RunIfConnectedToTheInternet(
            [game, videos](bool connected) {
                if (!connected) return;
                videos->OnWatch(AdSource::QuestsWindow, true);
                game->feature<QuestsManager>()->HideQuestPopup();
                videos->PlayAdRewardCoins();
            },
            CONNECTION_LOST_POPUP_BUNDLES, true);
    });
}
