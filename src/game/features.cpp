#include "Feature.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "cavern/VesperCavernEventController.h"
#include "challenges/ChallengeReminders.h"
#include "challenges/ChallengesManager.h"
#include "club_events/ClubEvents.h"
#include "club_events/FlowersGenerator.h"
#include "club_events/RelicHunt.h"
#include "club_pages/ClubsManager.h"
#include "clubs/Clubs.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "events/EventAnnouncements.h"
#include "events/EventReminders.h"
#include "events/EventsInLevels.h"
#include "events/EventsOnIsland.h"
#include "events/EventsPanelManager.h"
#include "events/GameEventsManager.h"
#include "events/WinStreak.h"
#include "friends/FacebookRequestsAvailability.h"
#include "friends/FriendPictures.h"
#include "friends/Friends.h"
#include "friends/FriendsManager.h"
#include "friends/Invitations.h"
#include "friends/PlayTogetherManager.h"
#include "gifts/LoyaltyManager.h"
#include "gifts/OneTimeGifts.h"
#include "lanterns/Lanterns.h"
#include "leagues/Leagues.h"
#include "leagues/LegendaryArenaController.h"
#include "lessons/LevelTutorials.h"
#include "level/BoosterUnlocks.h"
#include "level/InfiniteBoostersManager.h"
#include "level/LevelDifficultyPrediction.h"
#include "meta/ReadAhead.h"
#include "meta/Shelf.h"
#include "net/PushConnect.h"
#include "offers/SpecialOfferController.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/LivesGenerator.h"
#include "player/PaymentSystem.h"
#include "player/PurchaseManager.h"
#include "popups/PopupsManager.h"
#include "purchases/PurchaseService.h"
#include "quests/QuestsManager.h"
#include "reminders/NotificationsManager.h"
#include "reports/AnalyticsReport.h"
#include "saved_games/WhiteboardMirror.h"
#include "scenes/SceneServices.h"
#include "sea/VesperSeaController.h"
#include "settings/RateUsController.h"
#include "settings/SettingsMenu.h"
#include "shop/ChallengePacks.h"
#include "shop/ShopManager.h"
#include "start/Registration.h"
#include "videos/WatchAdsManager.h"
#include "widgets/LocalizationManager.h"

namespace {

std::function<void()> save(Heart& game) {
    return [&game] { game.SaveWhiteboardData(); };
}

std::shared_ptr<void> purchases(Heart& game) {
    const auto costs =
        balanceFrom<BallanceData>(game.assetManager.GetDynamicTextAsset("Assets/Bundles/CostData.json"));
    return std::make_shared<PurchaseManager>(
        game.whiteboard, game.purse, costs.value_or(BallanceData()).ballanceValues);
}
std::shared_ptr<void> audio(Heart& game) {
    auto manager = std::make_shared<AudioManager>(
        game.engine.scene, game.assetManager.store(), game.engine.sounds, game.whiteboard, game.purse);
    manager->OnPlayerSettings.connect(game, [&game](std::string_view) { game.SaveWhiteboardData(); });
    return manager;
}
std::shared_ptr<void> payment(Heart& game) {
    return std::make_shared<PaymentSystem>(game.purse, [&game] {
        game.popups.OpenBankPopup({ShopWindowTrigger::OutOfGold, PlayerLocation::PaymentSystem});
    });
}

// If the last run ended inside a level, that costs as much as losing the level.
std::shared_ptr<void> lives(Heart& game) {
    if (game.unfinishedLevel()) FlowersGenerator::oweOne(game.whiteboard);  // before the life is saved
    const bool finished = !game.unfinishedLevel() || *game.unfinishedLevel() == CoreGameType::VesperCavern;
    return std::make_shared<LivesGenerator>(
        game.whiteboard, game.clock, save(game), LivesGenerator::most, finished);
}
std::shared_ptr<void> lanterns(Heart& game) {
    const bool finished = game.unfinishedLevel() != CoreGameType::VesperCavern;
    return std::make_shared<LanternsGenerator>(
        game.whiteboard, game.clock, save(game), LanternsGenerator::most, finished);
}
std::shared_ptr<void> infiniteBoosters(Heart& game) {
    auto made = std::make_shared<InfiniteBoostersManager>(game.whiteboard, game.clock, save(game));
    game.islandMoments.shown.connect(made.get(), &InfiniteBoostersManager::onSwitchToMetagame);
    return made;
}

std::shared_ptr<void> push(Heart& game) {
    const Engine& engine = game.engine;
    using Quorb::ServerConnect;
    auto made = std::make_shared<PushConnect>(
        std::make_unique<ServerConnect>(game.engine.web, engine.worker, game.engine.routines, engine.clock,
            ServerConnect::Options{.url = engine.settings.server("push"),
                .signatureKey = engine.settings.key("push"),
                .gathers = 0,
                .mostAtOnce = 1}),
        *game.engine.scene.shared<DeviceServices>().notifications,
        PushConnect::Player{game.whiteboard, game.installation,
            Protocol::platformOf(engine.device.system(), engine.device.model()), engine.device.appVersion(),
            [] { return LocalizationManager::instance->GetCurrentSystemLanguage(); }});
    game.islandMoments.shown.connect(made.get(), &PushConnect::RegisterPushData);
    return made;
}

}  // namespace

// All features, in the order in which they are built.
std::span<const FeatureType> allFeatures() {
    using enum FeatureType::Built;
    static const FeatureType rows[] = {
        service<Registration>(), feature<PurchaseManager>(always, purchases),
        feature<AudioManager>(always, audio), feature<PaymentSystem>(always, payment),
        feature<Shelf>(withGame), feature<ReadAhead>(withGame),
        feature<QuestsManager>(withGame),  // before LivesGenerator, so that an update refills no lives
        feature<GameEventsManager>(withGame), feature<LivesGenerator>(always, lives),
        feature<LanternsGenerator>(always, lanterns), feature<BoosterUnlocks>(always),
        feature<WhiteboardMirror>(withGame), feature<PurchaseService>(withGame),
        feature<ShopManager>(withGame), feature<ChallengePacks>(withGame),
        feature<SpecialOfferController>(withGame), feature<WatchAdsManager>(withGame),
        feature<SceneServices>(withGame), feature<Clubs::Clubs>(withGame),
        feature<ChallengesManager>(withGame), service<PlayTogetherManager>(), service<FriendPictures>(),
        service<Invitations>(), feature<Friends>(withGame), feature<FriendsManager>(withGame),
        feature<Leagues>(withGame), feature<LegendaryArenaController>(withGame), feature<WinStreak>(withGame),
        feature<EventsInLevels>(withGame), feature<EventAnnouncements>(withGame),
        feature<EventsOnIsland>(withGame), feature<EventsPanelManager>(withGame),
        feature<VesperCavernEventController>(withGame), feature<VesperSeaController>(withGame),
        feature<LevelDifficultyPrediction>(withGame), feature<LevelTutorials>(withGame),
        feature<PushConnect>(withGame, push), feature<InfiniteBoostersManager>(withIsland, infiniteBoosters),
        feature<ClubsManager>(withIsland), feature<ClubEvents>(withIsland),
        feature<FlowersGenerator>(withIsland), feature<RelicHunt>(withIsland),
        feature<FacebookRequestsAvailability>(withIsland), feature<Lanterns>(withIsland),
        feature<OneTimeGifts>(withIsland), feature<NotificationsManager>(withIsland),
        feature<EventReminders>(withIsland), feature<ChallengeReminders>(withIsland),
        feature<LoyaltyManager>(withIsland), feature<RateUsController>(withIsland),
        feature<SettingsMenu>(withIsland),
        service<AnalyticsReport>(),  // last: it listens to all the others
    };
    return rows;
}
