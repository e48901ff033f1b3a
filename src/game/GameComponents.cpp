/*
 * Fills one ComponentTypes list step by step and hands it back. Kinds that belong to a subsystem
 * come in through that subsystem's own function, such as addUiComponents, while single kinds from
 * features are named here directly. All these calls work on the same local list, and nothing is
 * kept between calls, so each call of gameComponents builds a fresh list.
 */
#include "GameComponents.h"

#include "board_view/Components.h"
#include "cavern/GuardianPillar.h"
#include "challenges/ChallengesActivePanel.h"
#include "clips/Animation.h"
#include "club_events/FlowerWidgets.h"
#include "club_pages/Components.h"
#include "events/ChestBoostersReward.h"
#include "events/EventWidgets.h"
#include "gifts/LoyaltyPopup.h"
#include "lanterns/LanternBadges.h"
#include "lanterns/VesperCavernLanternsController.h"
#include "lessons/Components.h"
#include "level/Components.h"
#include "meta/Components.h"
#include "platform/AudioComponents.h"
#include "popups/PopupComponents.h"
#include "quests/IslandLessons.h"
#include "quests/QuestAvailabilityNotificationIcon.h"
#include "quests/WatchAdsQuestStrip.h"
#include "render/Components.h"
#include "sea/UISplinePath2D.h"
#include "sea/VesperSeaUIController.h"
#include "settings/PrivacyText.h"
#include "settings/SettingsController.h"
#include "settings/SupportPopupController.h"
#include "shop/HappyHourPackController.h"
#include "shop/ShopBoosterPacksController.h"
#include "shop/ShopPages.h"
#include "start/LoadingProgress.h"
#include "ui/Components.h"
#include "widgets/ShaderEffects.h"
#include "widgets/ShaderParameters.h"

// A new kind goes either into the function of its subsystem or into one of the direct lists below.
ComponentTypes gameComponents() {
    ComponentTypes types;
    addClipComponents(types);
    addRenderComponents(types);
    addUiComponents(types);
    addPopupComponents(types);
    addShaderEffects(types);
    addShaderParameters(types);
    addStateComponents(types);
    // The kinds are template arguments, so their headers must be included above, and a kind that
    // is renamed or removed elsewhere stops the build here.
    types.add<LoadingProgress, EventsTimeLeftUIProgress, ChestRewardObjects, ChestPrizeParticlesActivator,
        GameEventActivity, GameEventDuration, GameEventStartTimer, GameEventTimer, HolidaySkin,
        SpecialEventUIProgress, SpecialGmaeEventIcom, WinStreakEventUIProgress, LoyaltyDayRewards,
        DailyBonus_Effect, PrivacyText, SettingsController, ShortUserIDController, HappyHourPackController,
        ShopBoosterPacksController, ShopLayoutMiniScroll, ShopLayoutExtendedScroll, SupportPopupController,
        WatchAdsQuestStrip, QuestAvailabilityNotificationIcon, QuestChangeSkinTutorial, ChallengesActivePanel,
        ChallengesValue, ChallengeAvailable, GuardianPillar, VesperCavernLanternsController,
        ExtraLanternsRequest, ExtraLanternsFullness, WhomToWriteTo>();
    types.add<Flowers, FlowerEventNextFlowers>();
    // MoveOnPath and MoveOnPath_ are two separate types, and each needs its own entry.
    types.add<MoveOnPath, MoveOnPath_, UISplinePath2D, VesperSeaSidePanel>();
    addBoardViewComponents(types);
    addAudioComponents(types);
    addLevelComponents(types);
    addClubComponents(types);
    addLessonComponents(types);
    addMetaComponents(types);
    return types;
}
