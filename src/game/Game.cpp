#include "Game.h"

#include "Engine.h"
#include "EventLevels.h"
#include "IslandMoments.h"
#include "LevelKind.h"
#include "LevelMoments.h"
#include "Visit.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "content/CanvasSetup.h"
#include "content/Islands.h"
#include "design/Level.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/BackOffice.h"
#include "player/Good.h"
#include "player/InfiniteTime.h"
#include "player/PlayerState.h"
#include "player/Reasons.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LevelIds.h"
#include "player/ids/StoryIds.h"
#include "popups/ExitScreen.h"
#include "popups/MovingCameraBlocker.h"
#include "popups/PopupsManager.h"
#include "text/Text.h"
#include "time/Worker.h"

#include <fmt/format.h>

using enum WhiteboardPredefinedId;

namespace {

constexpr int framesOnIsland = 30;
constexpr int framesInLevel = 60;
constexpr Seconds copiesApart = 300;

Whiteboard::StartValues startValues() {
    const std::optional<std::string> text = readResource("StartGameParameters");
    std::optional<BallanceData> start = text ? balanceFrom<BallanceData>(*text) : std::nullopt;
    if (!start) return {0, 7, 0};
    auto& values = start->ballanceValues;
    return {values["Stars"], values["Lives"], values["Gold"]};
}

}  // namespace

Game::Game(const Parts& parts)
    : Heart(parts.program, parts.editorMode), m_featureTypes(parts.features), m_reload(parts.reload) {
    engine.scene.shared<Visit>() = {};
    engine.scene.shared<EventLevels>() = {};
    engine.scene.shared<PlayerState>() = {.whiteboard = whiteboard, .clock = clock};
    const auto scenePlays = [this] {
        return m_island->IsPlayingQuest() || m_island->IsNeedToPlayFirstCinema();
    };
    popups.Init(assetManager,
        [this, scenePlays] { return m_island && m_island->isMetaGameActive() && !scenePlays(); });
    engine.mayRest = [this, scenePlays] {
        if (m_mode == GameMode::Core) return m_level && m_level->boardRests();
        const bool hasLoaded = m_island && m_mode == GameMode::Metagame;
        return hasLoaded && !(m_island->isMetaGameActive() && scenePlays());
    };
    clock.OnResume.connect(*this, [this] {
        if (popups.IsEmpty()) popups.playerComes();  // else he comes to what has opened meanwhile
    });
    clock.OnCorrected.connect(*this, [this](const MonotonicTimer::Correction& correction) {
        if (InfiniteTime::correct(whiteboard, correction)) SaveWhiteboardData();
    });
    islandMoments.anotherShown.connect(
        *this, [this] { feature<AudioManager>()->switchBgMusic(m_island->music()); });
    auto& screens = engine.scene.shared<ExitScreens>();
    screens.held = [this] {  // during the opening scene, and in the level that belongs to it
        const bool begun = m_island && (m_mode == GameMode::Core || m_island->isMetaGameActive());
        return begun && m_island->IsNeedToPlayFirstCinema();
    };
    screens.askToQuit = [this] { askToQuit(); };
    m_saveWatch.OnKeepsFailing.connect(
        *this, [this] { popups.ShowFlyingMessage("Can't save! Is the device full?"); });
    purse.OnMove.connect(*this, [this](const Purse::Amounts& moved, const MoveReason& reason) {
        for (const auto& [good, amount] : moved) {
            const std::string left = goodOf(good).reads == Good::Reads::time
                                         ? " minutes"  // their end is kept, and no number
                                         : fmt::format(", now {}", whiteboard.valueOf(good));
            logInfo(
                "{} {:+}{}: {}", enumName(good), amount, left, replaceEach(reason.why.told, "{}", reason.of));
        }
    });
    screens.Resume();
    m_nextCopy = engine.clock.real() + copiesApart;  // the start has just kept a copy of the player's state
    setMode(GameMode::None);
}

Game::~Game() {
    engine.mayRest = {};
    endLife();
    if (m_saveWatch.hasFailed()) SaveWhiteboardData();  // the device was full, and may have room by now
    endFeatures();
    engine.worker.start([] {}).wait();  // a copy of the player's state may still be on its way
}

void Game::InitializeWhiteboard() {
    whiteboard.InitializeWithDefaultValues(
        startValues(), static_cast<int>(engine.clock.utcMilliseconds() / 1000));
    if (whiteboard.Load() != Whiteboard::LoadResult::Success)
        m_nextCopy = 0;  // there was no state that the start could have copied
    installation.GetOrCreateUniqueInstallId();
    if (Utils::CreateBOPlayerId(whiteboard)) SaveWhiteboardData();
}

void Game::SaveWhiteboardData() {
    if (editorMode() || m_savingStopped || (m_island && m_island->IsPlayingQuest())) return;
    if (purse.postponeSave()) return;
    const bool written = whiteboard.Save();
    m_saveWatch.ended(written);
    if (written) saved();
}

// Keeps a copy of the player's state now and then. That is slow, since the copy goes all the way to the disk,
// so the worker does it, and not at each return to the island.
void Game::keepCopy() {
    if (editorMode() || m_savingStopped || engine.clock.real() < m_nextCopy) return;
    m_nextCopy = engine.clock.real() + copiesApart;
    engine.worker.start([this, state = whiteboard.Serialize()] {
        Whiteboard asItWas(engine.writable, engine.crashes);
        asItWas.Deserialize(state);
        asItWas.KeepCopy();
    });
}

// ---- What there is ------------------------------------------------------------------------------

Island& Game::createIsland() {
    Island& island =
        own(Island::make(*this, newestIslandHere(assetManager, whiteboard.valueOf(LAST_DISCOVERED_ISLAND))));
    m_island = island;
    return island;
}

void Game::Init() {
    setMode(editorMode() ? GameMode::Core : GameMode::Metagame);
    engine.scene.shared<MovingCameraBlocker>().ResetRefCounter();
    clock.CheckLivesException(whiteboard);
    assetManager.levels.installShippedIfMissing();
    levels.refresh();
    noteUnfinishedLevel();
    if (editorMode()) {
        buildFeatures({FeatureType::Built::always});
        m_level = own(RunningLevel::make(*this));
        return;
    }
    using enum FeatureType::Built;
    {
        // If the last run ended inside a level, the player now pays for that, for example with a life. All of
        // it is saved together, never in part.
        const OneSave together(purse);
        buildFeatures({once, always, withGame});
    }
    const std::int64_t number = installation.ShortUserID();
    const std::string player =
        number < 1 ? "not known to the server"
                   : fmt::format("{} ({})", Installation::ConvertNumberToAlphaNumeric(number), number);
    engine.crashes.setUser(player);
    logInfo("Player {}", player);
    m_island->CreateRegionsAndCamera();
    if (const std::optional<int> id = engine.scene.shared<DeviceServices>().notifications->launchedBy())
        logInfo("Game before : Launch from local notification :{}", *id);
}

void Game::buildFeatures(std::initializer_list<FeatureType::Built> which) {
    std::vector<FeatureType> rows;
    std::ranges::copy_if(m_featureTypes, std::back_inserter(rows),
        [&](const FeatureType& row) { return std::ranges::find(which, row.built) != which.end(); });
    build(rows);
    PlayerState& shown = engine.scene.shared<PlayerState>();
    shown.livesGenerator = feature<LivesGenerator>();
    shown.lanternsGenerator = feature<LanternsGenerator>();
    shown.purchaseManager = feature<PurchaseManager>();
}

void Game::noteUnfinishedLevel() {
    const bool finished = !whiteboard.HaveData(LEVEL_FINISHED) || whiteboard.valueOf(LEVEL_FINISHED) == 1;
    whiteboard.GetData(LEVEL_FINISHED)->SetValue(1);
    if (finished) return;
    if (const int begun = whiteboard.valueOf(levelBegun); begun <= 0) {  // the player hadn't made a move yet
        const LevelKind& kind = kindOf(static_cast<CoreGameType>(-begun - 1));
        if (begun < 0)
            for (const WhiteboardPredefinedId attempts : kind.replays) whiteboard.GetData(attempts)->add(-1);
        return;
    }
    const bool regular =
        whiteboard.valueOf(LEVEL_START_TIME) >= whiteboard.valueOf(VESPER_CAVERN_LEVEL_START_TIME);
    m_unfinishedLevel = regular ? CoreGameType::Regular : CoreGameType::VesperCavern;
}

// ---- Between the island and the levels ----------------------------------------------------------

void Game::setMode(GameMode mode) {
    m_mode = mode;
    engine.scene.shared<ModeCamera>().name = mode == GameMode::None       ? ""
                                             : mode == GameMode::Metagame ? MAIN_CAMERA_NAME
                                             : editorMode()               ? LE_CAMERA
                                                                          : LEVEL_CAMERA_NAME;
}

bool Game::SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters,
    LevelReason reason, SceneObject* levelCamera, CoreGameType type) {
    if (editorMode()) return false;  // the editor starts its levels itself
    levels.refresh();
    std::string name;
    const PlayedLevel next{.type = type, .id = levels.getCurrentLevelID(type), .reason = reason};
    std::optional<Level> level = levels.GetLevelData(next.id, name, type);
    if (!level) {
        popups.ShowFlyingMessage("This level can't be opened just now.");
        return false;
    }
    levelMoments.read(*level, next);
    setMode(GameMode::Core);
    assetManager.checkIfNeedToDownloadNewContent();
    m_island->DisableIdleAnimation();
    assetManager.UnloadReloadableMetaBundle();
    if (kindOf(type).hidesIsland) m_island->SetActive(false);
    if (!m_level) m_level = own(RunningLevel::make(*this));
    m_level->StartLevel(*level, selectedBoosters, infiniteBoosters, type, levelCamera);
    SaveWhiteboardData();
    engine.setFrameRate(framesInLevel);
    return true;
}

void Game::SwitchToMetaGame() {
    setMode(GameMode::Metagame);
    feature<AudioManager>()->switchBgMusic(m_island->music());
    assetManager.LoadReloadableMetaBundle();
    levels.refresh();
    if (m_level) {
        SaveWhiteboardData();  // a scene may begin now, and nothing is saved while it plays
        m_level->DestroyCurrentLevel();
    }
    {
        const OneSave together(purse);
        if (!std::exchange(m_islandFeaturesBuilt, true)) {
            m_island->InitOnce();
            buildFeatures({FeatureType::Built::withIsland});
        }
        keepCopy();
        m_island->SetActive(true);
    }
    popups.playerComes();
    checkNotifications();
    feature<LivesGenerator>()->backFromLevel();
    feature<LivesGenerator>()->ReleaseWaitingMetagameInfiniteLifes();
    engine.setFrameRate(framesOnIsland);
}

void Game::BackFromLevelToMeta() {
    SwitchToMetaGame();
    m_island->EnableIdleAnimation();
    const PlayerQuorbOutcome outcome = std::exchange(PlayerWonQuorb, PlayerQuorbOutcome::NotPlayed);
    if (outcome != PlayerQuorbOutcome::NotPlayed) m_island->ShowWinLoseAnimation(outcome);
    islandMoments.backFromLevel(outcome);
}

// Registers for notifications at each return to the island, since the player may have got far enough
// meanwhile, or changed his mind.
void Game::checkNotifications() {
    DeviceNotifications& notifications = *engine.scene.shared<DeviceServices>().notifications;
    if (whiteboard.valueOf(CURRENT_LEVEL) > 0) notifications.RegisterRemoteNotificationService();
}

void Game::ChangeNotificationPermittion() {
    const bool wanted = whiteboard.valueOf(NOTIFICATION_PERMISSION) <= 0;
    whiteboard.GetData(NOTIFICATION_PERMISSION)->SetValue(wanted ? 1 : 0);
    if (wanted) checkNotifications();
    SaveWhiteboardData();
}

void Game::askToQuit() {
    SceneObject* question = m_quitPopup.ask(
        assetManager, "Assets/Bundles/popup/Quit", {{"ButtonYes", [this] { engine.close(); }}, {"ButtonNo"}});
    if (question) SetCanvasRenderCamera(*question);  // above everything else on the screen
}
