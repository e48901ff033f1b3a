#include "Game.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "content/CanvasSetup.h"
#include "level/Level.h"
#include "level/LevelManager.h"
#include "meta/MetaGame.h"
#include "platform/AudioManager.h"
#include "platform/DeviceServices.h"
#include "player/PaymentSystem.h"
#include "player/PlayerState.h"
#include "player/PurchaseManager.h"
#include "player/Utils.h"
#include "render/Sprite.h"
#include "start/Loader.h"
#include "start/LoadingProgress.h"
#include "start/SplashPopup.h"
#include "ui/ExitScreen.h"
#include "ui/LocalizationManager.h"
#include "ui/MovingCameraBlocker.h"
#include "ui/PopupsManager.h"
#include "ui/Text.h"

using enum WhiteboardPredefinedId;

namespace {
constexpr int maxLives = 7;
constexpr int maxLanterns = 5;
constexpr int framesOnIsland = 30;
constexpr int framesInLevel = 60;

Whiteboard::StartValues startValues() {
    const std::optional<std::string> text = readResource("StartGameParameters");
    std::optional<BallanceData> start = text ? balanceFrom<BallanceData>(*text) : std::nullopt;
    if (!start) return {0, maxLives, 0};
    auto& values = start->ballanceValues;
    return {values["Stars"], values["Lives"], values["Gold"]};
}
}  // namespace

Game* Game::instance = nullptr;

Game::Game(Engine& theEngine, AssetManager& assets, MonotonicTimer& theClock, bool editorMode)
    : engine(theEngine),
      assetManager(assets),
      clock(theClock),
      popups(theEngine.scene.shared<PopupsManager>()),
      whiteboard(engine.writable, engine.crashes),
      ConnectionChecker_([this] { return engine.device.online(); }, assets),
      m_editorMode(editorMode) {
    instance = this;
    engine.scene.shared<PlayerState>() = {.whiteboard = whiteboard, .clock = clock};
    popups.Init(assets, [this] {
        return metaGameManager && metaGameManager->isMetaGameActive() && !metaGameManager->IsPlayingQuest();
    });
    auto& screens = engine.scene.shared<ExitScreens>();
    screens.held = [this] { return metaGameManager && metaGameManager->IsNeedToPlayFirstCinema(); };
    screens.askToQuit = [this] { askToQuit(); };
    setMode(GameMode::None);
    const std::optional<Bytes> id = readFile(file("reportid.data"));
    if (id && id->size() >= 8) m_shortUserId = ByteReader(*id, "reportid.data").i64();
}

Game::~Game() {
    endLife();
    levelManager.reset();
    metaGameManager.reset();
    if (instance == this) instance = nullptr;
}

void Game::InitializeWhiteboard() {
    whiteboard.InitializeWithDefaultValues(
        startValues(), static_cast<int>(engine.clock.utcMilliseconds() / 1000));
    whiteboard.Load();
    m_installId = GetOrCreateUniqueInstallId();
    if (Utils::CreateBOPlayerId(whiteboard)) SaveWhiteboardData();
}

void Game::SaveWhiteboardData() {
    if (m_editorMode || (metaGameManager && metaGameManager->IsPlayingQuest())) return;
    whiteboard.Save();
}

LoadingProgress& Game::CreateLoadingScreen() {
    SceneObject* screen = assetManager.instantiate("Assets/Bundles/bootstrap/CanvasFirstLoadingScreen");
    LoadingProgress* progress = screen ? screen->get<LoadingProgress>() : nullptr;
    if (!progress)
        throw std::runtime_error("the program's own content has no loading screen: is it complete?");
    m_loadingProgress = progress;
    progress->Init();
    return *progress;
}

void Game::DestroyLoadingScreen() {
    if (m_loadingProgress) m_loadingProgress->object().destroy();
    m_loadingProgress = nullptr;
    const Event<> completed = std::exchange(OnLoadingCompleted, {});
    completed();
}

// Each step has a frame of its own, so that the loading screen moves on between them.
void Game::PreLoadResources() {
    using Step = void (*)(Game&);
    static constexpr Step steps[] = {
        [](Game& game) { game.assetManager.Init(); },
        [](Game& game) { game.assetManager.deleteOutdatedBundleFiles(); },
        [](Game& game) { game.assetManager.levels.CheckUpdate(); },
        [](Game& game) { game.assetManager.specialOffers.CheckUpdate(); },
        [](Game& game) {
            const int island = std::max(game.whiteboard.valueOf(LAST_DISCOVERED_ISLAND), 1);
            game.metaGameManager = std::make_unique<MetaGame>(game.assetManager, game.whiteboard, island);
        },
        [](Game& game) {
            for (const char* picture : {"tiles/red", "board/middle"})
                game.m_boardPictures.push_back(game.assetManager.LoadCommonAsset<Sprite>(picture));
        },
        [](Game& game) { game.LoadResources(); },
    };
    const auto run = [](const auto& self, Game& game, std::size_t step) -> void {
        steps[step](game);
        if (step + 1 < std::size(steps) && game.m_loadingProgress)
            game.m_loadingProgress->OnUpdate.emplace_back([self, step, next = Ref(game)] {
                if (next) self(self, *next, step + 1);
            });
    };
    run(run, *this, 0);
}

void Game::LoadResources() {
    const int island = metaGameManager->LastDiscoveredIsland();
    const std::vector<std::string> missing = assetManager.getMissingBundlesForIsland(island);
    if (missing.empty()) {
        assetManager.LoadIslandBundlesFiles(island);
        m_loadingProgress->OnUpdate.emplace_back([self = Ref(this)] {
            if (self) self->StartGame();
        });
        return;
    }
    ConnectionChecker_.RunIfConnectedToTheInternet(
        [this, missing](bool connected) {
            if (connected) downloadResources(missing);
        },
        CONNECTION_LOST_POPUP_BUNDLES, false);
}

void Game::downloadResources(const std::vector<std::string>& files) {
    AssetBundlesDownloader& downloader = assetManager.GetDownloader();
    downloader.Start(assetManager.AssetBundlesCfg(), files);
    downloader.OnDone.connect(*this, [this, &downloader] {
        if (downloader.FailedCrc() || (downloader.Error() && ConnectionChecker_.isConnected()))
            showDownloadError();
        else
            LoadResources();
    });
    m_loadingProgress->SetBundleDownloader(downloader);
}

// The start goes no further.
void Game::showDownloadError() {
    const SceneObject* popup = assetManager.instantiate(CONNECTION_LOST_POPUP_BUNDLES);
    if (!popup) return;
    for (const char* button : {"Panel/CloseButton", "Panel/RetryButton", "Panel/ImageShadowBtn"})
        if (SceneObject* found = popup->find(button)) found->setActive(false);
    if (Text* title = popup->find<Text>("Panel/TitleLabel")) title->setText(L::t("Download Error"));
    if (Text* text = popup->find<Text>("Panel/Text"))
        text->setText(L::t("Unable to download additional content !!! \n Try to restart the game"));
}

void Game::StartGame() {
    Init();
    DestroyLoadingScreen();
    const auto& services = engine.scene.shared<DeviceServices>();
    if (services.googleManager->IsLoggedIn() && services.facebookManager->IsLoggedIn())
        enterIsland();
    else
        createSplashPopup();
}

void Game::Init() {
    setMode(m_editorMode ? GameMode::Core : GameMode::Metagame);
    m_loaded = true;
    engine.scene.shared<MovingCameraBlocker>().ResetRefCounter();
    clock.CheckLivesException(whiteboard);
    audioManager =
        std::make_unique<AudioManager>(engine.scene, assetManager.store(), engine.sounds, whiteboard);
    audioManager->switchBgMusic("island");
    assetManager.levels.installShippedIfMissing();
    LoadAllLevelDifficulties();
    adjustMaxLevelID();
    chargeUnfinishedLevel();
    const auto save = [this] { SaveWhiteboardData(); };
    const auto costs =
        balanceFrom<BallanceData>(assetManager.GetDynamicTextAsset("Assets/Bundles/CostData.json"));
    purchaseManager =
        std::make_unique<PurchaseManager>(whiteboard, costs.value_or(BallanceData()).ballanceValues, save);
    paymentSystem = std::make_unique<PaymentSystem>(whiteboard, save, [this] { popups.OpenBankPopup(); });
    engine.scene.shared<PlayerState>().purchaseManager = purchaseManager.get();
    if (m_editorMode) return;
    engine.crashes.setUser(m_installId);
    logInfo("UserIdentifier(Install ID) :{}", m_installId);
    metaGameManager->CreateRegionsAndCamera();
    checkLaunchFromLocalNotification();
}

// The last run may have ended inside a level: that costs what losing it would have.
void Game::chargeUnfinishedLevel() {
    const bool finished = !whiteboard.HaveData(LEVEL_FINISHED) || whiteboard.valueOf(LEVEL_FINISHED) == 1;
    whiteboard.GetData(LEVEL_FINISHED)->SetValue(1);
    const bool regular =
        whiteboard.valueOf(LEVEL_START_TIME) >= whiteboard.valueOf(VESPER_CAVERN_LEVEL_START_TIME);
    const auto save = [this] { SaveWhiteboardData(); };
    livesGenerator =
        std::make_unique<LivesGenerator>(whiteboard, clock, save, maxLives, finished || !regular);
    lanternsGenerator =
        std::make_unique<LanternsGenerator>(whiteboard, clock, save, maxLanterns, finished || regular);
    PlayerState& shown = engine.scene.shared<PlayerState>();
    shown.livesGenerator = livesGenerator.get();
    shown.lanternsGenerator = lanternsGenerator.get();
}

bool Game::SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters, LevelReason,
    SceneObject* levelCamera, CoreGameType type) {
    LoadAllLevelDifficulties();  // newer levels may have come
    std::string name;
    std::optional<Level> level = GetLevelData(getCurrentLevelID(type), name, type);
    if (!level) return false;

    setMode(GameMode::Core);
    metaGameManager->DisableIdleAnimation();
    assetManager.UnloadReloadableMetaBundle();
    if (type != CoreGameType::VesperCavern) metaGameManager->SetActive(false);
    if (!levelManager) levelManager = std::make_unique<LevelManager>(*this);
    levelManager->StartLevel(*level, selectedBoosters, infiniteBoosters, type, levelCamera);
    OnEnterLevel();
    SaveWhiteboardData();
    engine.setFrameRate(framesInLevel);
    return true;
}

void Game::SwitchToMetaGame() {
    setMode(GameMode::Metagame);
    audioManager->switchBgMusic("island");
    assetManager.LoadReloadableMetaBundle();
    adjustMaxLevelID();
    SaveWhiteboardData();
    if (levelManager) levelManager->DestroyCurrentLevel();
    if (!metaGameManager->Initialized) metaGameManager->Init();
    metaGameManager->SetActive(true);
    checkNotifications();
    livesGenerator->ReleaseWaitingMetagameInfiniteLifes();
    OnEnterMetagame();
    engine.scene.shared<Visuals>().values.set("_Darkness", 0.f);
    engine.setFrameRate(framesOnIsland);
}

void Game::BackFromLevelToMeta() {
    SwitchToMetaGame();
    metaGameManager->EnableIdleAnimation();
    if (const PlayerQuorbOutcome outcome = std::exchange(PlayerWonQuorb, PlayerQuorbOutcome::NotPlayed);
        outcome != PlayerQuorbOutcome::NotPlayed)
        metaGameManager->ShowWinLoseAnimation(outcome);
}

void Game::setMode(GameMode mode) {
    m_mode = mode;
    engine.scene.shared<ModeCamera>().name = mode == GameMode::None       ? ""
                                             : mode == GameMode::Metagame ? MAIN_CAMERA_NAME
                                             : m_editorMode               ? LE_CAMERA
                                                                          : LEVEL_CAMERA_NAME;
}

void Game::ReloadGame() {
    if (Loader::instance) Loader::instance->Reload();
}

bool Game::IsIPadScreenRatio() const {
    return engine.device.screenWidth() < 1.5 * engine.device.screenHeight();
}
void Game::SetTimeScale(float scale) { engine.clock.setTimeScale(scale); }

glm::vec3 Game::GetMainCameraInitialPosition() const { return getCharacterPositionFromWhiteboard("Derov"); }

glm::vec3 Game::getCharacterPositionFromWhiteboard(const std::string& name) const {
    if (name == "Derov" && !whiteboard.HaveData("XCHAR_" + name)) return {14.9f, 0, -5.8f};
    const auto coordinate = [&](const char* axis) {
        return Whiteboard::IntAsFloat(whiteboard.valueOf(axis + name));
    };
    return {coordinate("XCHAR_"), coordinate("YCHAR_"), coordinate("ZCHAR_")};
}

void Game::instantiateRegions() {
    metaGameManager->LoadIslandActive = true;
    SceneObject* holder = engine.scene.find(REGIONS_HOLDER);
    const RegionRange regions = REGIONS_BY_ISLANDS[metaGameManager->ActiveIsland() - 1];
    for (int region = regions.first; region <= regions.last; ++region)
        if (const Asset<Template> found = assetManager.LoadIslandDecorationAsset(regionTemplate(region)))
            metaGameManager->LoadAllMetagameItemsInRegion(engine.scene.instantiate(*found, holder));
    metaGameManager->LoadIslandActive = false;
}

void Game::enterIsland() {
    instantiateRegions();
    SwitchToMetaGame();
}
