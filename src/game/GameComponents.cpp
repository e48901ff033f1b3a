#include "GameComponents.h"

#include "board_view/Components.h"
#include "clips/Animation.h"
#include "events/ChestBoostersReward.h"
#include "gifts/LoyaltyPopup.h"
#include "lessons/Components.h"
#include "level/Components.h"
#include "meta/Components.h"
#include "platform/AudioComponents.h"
#include "quests/IslandLessons.h"
#include "quests/QuestAvailabilityNotificationIcon.h"
#include "render/Components.h"
#include "settings/SettingsController.h"
#include "settings/SupportPopupController.h"
#include "shop/HappyHourPackController.h"
#include "shop/ShopBoosterPacksController.h"
#include "shop/ShopPages.h"
#include "start/LoadingProgress.h"
#include "ui/Components.h"
#include "ui/PopupComponents.h"
#include "ui/ShaderEffects.h"
#include "ui/ShaderParameters.h"
#include "videos/WatchAdsQuestStrip.h"

ComponentTypes gameComponents() {
    ComponentTypes types;
    addClipComponents(types);
    addRenderComponents(types);
    addUiComponents(types);
    addPopupComponents(types);
    addShaderEffects(types);
    addShaderParameters(types);
    addStateComponents(types);
    types.add<LoadingProgress>("LoadingProgress");
    types.add<ChestRewardObjects>("ChestRewardObjects");
    types.add<ChestPrizeParticlesActivator>("ChestPrizeParticlesActivator");
    types.add<LoyaltyDayRewards>("LoyaltyDayRewards");
    types.add<DailyBonus_Effect>("DailyBonus_Effect");
    types.add<SettingsController>("SettingsController");
    types.add<ShortUserIDController>("ShortUserIDController");
    types.add<HappyHourPackController>("HappyHourPackController");
    types.add<ShopBoosterPacksController>("ShopBoosterPacksController");
    types.add<ShopLayoutMiniScroll>("ShopLayoutMiniScroll");
    types.add<ShopLayoutExtendedScroll>("ShopLayoutExtendedScroll");
    types.add<SupportPopupController>("SupportPopupController");
    types.add<WatchAdsQuestStrip>("WatchAdsQuestStrip");
    types.add<QuestAvailabilityNotificationIcon>("QuestAvailabilityNotificationIcon");
    types.add<QuestChangeSkinTutorial>("QuestChangeSkinTutorial");
    addBoardViewComponents(types);
    addAudioComponents(types);
    addLevelComponents(types);
    addLessonComponents(types);
    addMetaComponents(types);
    return types;
}
