#include "start/Loader.h"

#include "Engine.h"
#include "GameComponents.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/DynamicBallanceLoader.h"
#include "data/Digest.h"
#include "net/ServerConnect.h"
#include "net/protocol/SessionRecords.h"
#include "platform/DeviceServices.h"
#include "player/QuestTimeController.h"
#include "player/VantrelPrefs.h"
#include "start/GameStart.h"
#include "start/HostActivityEventListener.h"
#include "start/LoadingProgress.h"
#include "text/Font.h"
#include "ui/LocalizationManager.h"

using enum WhiteboardPredefinedId;
using Quorb::ServerConnect;

namespace {

const ComponentTypes& componentTypes() {
    static const ComponentTypes types = gameComponents();
    return types;
}

ContentServices contentServices(Engine& engine) {
    return {.web = engine.web,
        .routines = engine.routines,
        .clock = engine.clock,
        .crashes = engine.crashes,
        .shipped = engine.shipped,
        .writable = engine.writable,
        .server = engine.settings.server("content"),
        .online = [&engine] { return engine.device.online(); },
        .callInADay =
            [&engine](int job, const std::string& key, const std::function<void()>& again) {
                constexpr int day = 86400;
                QuestTimeController* jobs = QuestTimeController::Instance(engine.scene);
                if (!jobs) return;
                const int due = jobs->SetSingleTimerJob(job, day, [&engine, key, again](int) {
                    if (Heart* game = Heart::of(engine.scene)) game->whiteboard.RemoveData(key);
                    again();
                });
                if (Heart* game = Heart::of(engine.scene)) game->whiteboard.SetKeyValue(key, due);
            },
        .worker = engine.worker.get()};
}

}  // namespace

Loader::Loader() = default;
Loader::~Loader() = default;

Loader& Loader::begin(Engine& engine, std::span<const FeatureType> features) {
    engine.scene.shared<Visuals>().layers = {"Default", "UIPopups"};
    SceneObject& object = engine.scene.create("Loader");
    object.surviveReload();
    object.add<HostActivityEventListener>();
    auto& loader = object.add<Loader>();
    loader.m_engine = &engine;
    loader.m_features = features;
    return loader;
}

void Loader::start() {
    if (m_engine->crashes.status() != "available")
        logError("crash reports are {}", m_engine->crashes.status());
    makeWhatOutlivesTheGame();
    LoadingProgress& screen = loadGame();
    scene().shared<DeviceServices>().googleManager->Init(
        m_game->whiteboard.valueOf(PGS_PERMISSION_GRANTED) == 1);
    m_dynamicBallance = std::make_unique<DynamicBallanceLoader>(m_assetManager->services(),
        [this](DynamicBallanceLoader::Files files) { m_assetManager->SetDynamicAssets(std::move(files)); });
    m_dynamicBallance->check();
    screen.OnVersionCheckSuccede.connect(*this, [this] {
        askServer();
        m_start->PreLoadResources();
    });
    screen.SetNewVersionCheckLogic(m_assetManager->services(), m_engine->device.appVersion());
}

void Loader::destroy() {
    m_start.reset();
    m_game.reset();
    if (m_program) m_program->services.end();
}

void Loader::makeWhatOutlivesTheGame() {
    m_assetManager = std::make_unique<AssetManager>(scene(), contentServices(*m_engine), componentTypes());
    if (Asset<Font> font = m_assetManager->LoadCommonAsset<Font>("fonts/standard"))
        scene().shared<Fonts>().standard = std::move(font);
    m_localization = std::make_unique<LocalizationManager>(
        LocalizationManager::Sources{.writableFolder = m_engine->writable,
            .downloadedFolder = m_engine->writable / "DynamicBalance",
            .device = m_engine->device.language(),
            .balanceText = [this](std::string_view key) {
                return m_assetManager->GetDynamicTextAsset(std::string(key));
            }});
    const auto writeItsWay = [this] {
        if (Asset<Font>& font = scene().shared<Fonts>().standard)
            font = font->forLanguage(LocalizationManager::glyphForms(m_localization->CurrentLanguage()));
    };
    writeItsWay();
    m_localization->OnLanguageChanged.connect(*this, writeItsWay);
    m_monotomicTimer = object().add<MonotonicTimer>();
    m_monotomicTimer->Init(m_engine->writable, m_engine->crashes);
    connectServer();
    m_prefs = std::make_unique<VantrelPrefs>(m_engine->writable, m_engine->crashes);
    m_program.emplace(
        Program{*m_engine, *m_assetManager, *m_monotomicTimer, *m_serverConnect, *m_prefs, {}});
}

LoadingProgress& Loader::loadGame() {
    VerifyWhiteBoardData();
    m_engine->setFrameRate(30);
    m_game = std::make_unique<Game>(
        Game::Parts{.program = *m_program, .features = m_features, .reload = [this] { Reload(); }});
    m_start = std::make_unique<GameStart>(*m_game);
    m_game->InitializeWhiteboard();
    m_serverConnect->setInstallId(m_game->installation.InstallId());
    m_monotomicTimer->Enable();
    scene().tweens().refuseNew(false);
    if (SceneObject* camera = m_assetManager->instantiate("Assets/Bundles/scene/cameraRoot"))
        camera->setName("cameraRoot");  // as everybody looks for it
    return m_start->CreateLoadingScreen();
}

// ---- The game server ---------------------------------------------------------------------------------------------

void Loader::connectServer() {
    const Settings& settings = m_engine->settings;
    m_serverConnect =
        std::make_unique<ServerConnect>(m_engine->web, *m_engine->worker, m_engine->routines, m_engine->clock,
            ServerConnect::Options{.url = settings.server("game"), .signatureKey = settings.key("game")});
    m_serverConnect->OnPlayerId.connect(
        *this, [this](const std::string& id) { m_game->installation.SaveShortUserID(id); });
    m_serverConnect->onReply<Protocol::ReplyUTC>(
        *this, [this](const Protocol::ReplyUTC& reply) { m_serverTime = reply.UTCnowMs; });
    m_serverConnect->onReply<Protocol::ReplyLocation>(*this, [this](const Protocol::ReplyLocation& reply) {
        if (!reply.europe) m_game->installation.writeMarker("gdpr");  // nobody has to be asked
    });
}

void Loader::askServer() {
    m_serverConnect->sendRequest(Protocol::RequestUTC());
    if (!m_game->installation.hasMarker("gdpr")) m_serverConnect->sendRequest(Protocol::RequestLocation());
}

// ---- Whose state it is -------------------------------------------------------------------------------------------

// A state that was damaged, or that no game has ever written, is given up when there is no good copy of it either: the
// player begins anew under a new id.
void Loader::VerifyWhiteBoardData() {
    Whiteboard scratch(m_engine->writable, m_engine->crashes);
    const auto written = [&] { return scratch.HaveData(QUEST_AREA) && scratch.HaveData(QUEST_DAY); };
    const Whiteboard::LoadResult result = scratch.Load();
    const Path idFile = m_engine->writable / "uid.txt";
    const std::optional<std::string> oldId = readTextFile(idFile);
    const bool damaged = result == Whiteboard::LoadResult::CrcFailure && oldId;
    const bool loaded = result == Whiteboard::LoadResult::Success;
    if (loaded && !written() && scratch.LoadCopy()) scratch.Save();
    if (loaded && written()) return scratch.KeepCopy();
    if (!damaged && !loaded) return;
    const std::string newId = Guid::random().text();
    m_engine->crashes.setKey("Old install id", oldId.value_or(""));
    m_engine->crashes.setKey("New install id", newId);
    m_engine->crashes.reportException(
        damaged ? "Crc Check Failed, reseting installid" : "Whiteboard checksum failed, reseting installid");
    replaceFile(idFile, newId);
    scratch.DeleteFile();
}

void Loader::Reload() {
    logInfo("<debug quorb> RELOADING GAME");
    m_reloads = true;
}

void Loader::frame() {
    // It is written to the disk: once a frame, however often a server tells it.
    if (const auto told = std::exchange(m_serverTime, std::nullopt))
        m_monotomicTimer->onServerUTCRecieved(*told);
    if (!std::exchange(m_reloads, false)) return;
    scene().tweens().cancelAll();
    scene().tweens().refuseNew(true);
    m_monotomicTimer->OnReload();
    scene().clear();
    m_start.reset();
    m_game.reset();
    m_assetManager->OnReload();
    loadGame().OnUpdate.emplace_back([this] { m_start->PreLoadResources(); });
}
