/*
 * Sets up the parts that last as long as the program, and builds the game on top of them, once at
 * the start and again for each reload. start() connects the server's replies, then loadGame()
 * checks the shipped files and the saved state before it creates Game and GameStart. Resources are
 * loaded only when the loading screen reports that the version check has passed. Reload() merely
 * sets a flag; frame() then takes the old game down and calls loadGame() again, this time without
 * a version check.
 */
#include "start/Loader.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "content/DynamicBallanceLoader.h"
#include "content/FaultyPack.h"
#include "data/Digest.h"
#include "net/ServerConnect.h"
#include "net/protocol/SessionRecords.h"
#include "platform/DeviceServices.h"
#include "player/ids/DeviceIds.h"
#include "start/GameStart.h"
#include "start/HostActivityEventListener.h"
#include "start/LoadingProgress.h"
#include "start/ProgramParts.h"
#include "time/Worker.h"

using enum WhiteboardPredefinedId;

// Constructor and destructor are defined here because the header only declares the types that the
// unique pointers own, and destroying them needs the full types.
Loader::Loader() = default;
Loader::~Loader() = default;

Loader& Loader::begin(Engine& engine, std::span<const FeatureType> features) {
    stackPopups(engine.scene);
    SceneObject& object = engine.scene.create("Loader");
    object.surviveReload();
    object.add<HostActivityEventListener>();
    auto& loader = object.add<Loader>();
    loader.m_engine = &engine;
    // Only a view: the list has to outlive the loader, since each reload passes it to a new Game.
    loader.m_features = features;
    return loader;
}

void Loader::start() {
    if (m_engine->crashes.status() != "available")
        logError("crash reports are {}", m_engine->crashes.status());
    m_parts = std::make_unique<ProgramParts>(*m_engine, object());
    // The handlers look up m_game when a reply comes, so they can be connected before there is a
    // game, and they also serve the one that a reload builds.
    connectServer();
    LoadingProgress& screen = loadGame();
    scene().shared<DeviceServices>().facebookManager->Init();
    scene().shared<DeviceServices>().googleManager->Init(
        m_game->whiteboard.valueOf(PGS_PERMISSION_GRANTED) == 1);
    m_parts->dynamicBallance->check();
    screen.OnVersionCheckSuccede.connect(*this, [this] {
        askServer();
        m_start->PreLoadResources();
    });
    // Set after the handler is connected, so that the result of the check can't be missed.
    screen.SetNewVersionCheckLogic(m_parts->assetManager->services(), m_engine->device.appVersion());
}

void Loader::destroy() {
    // GameStart holds references to the Game and its assets, so it has to go first.
    m_start.reset();
    m_game.reset();
    if (m_parts) m_parts->program.services.end();
}

LoadingProgress& Loader::loadGame() {
    if (const std::string pack = faultyPack(m_engine->shipped); !pack.empty()) giveUp(pack);
    // Has to come before the Game is built, which would otherwise begin with a state that is about
    // to be given up.
    VerifyWhiteBoardData();
    m_engine->setFrameRate(30);
    m_game = std::make_unique<Game>(
        Game::Parts{.program = m_parts->program, .features = m_features, .reload = [this] { Reload(); }});
    m_start = std::make_unique<GameStart>(*m_game);
    m_game->InitializeWhiteboard();
    m_parts->server->setInstallId(m_game->installation.InstallId());
    // Asks m_start, which therefore has to exist by now.
    m_parts->server->speakOfPlayer(m_start->hasAgreed());
    m_parts->clock->Enable();
    // Lifts the ban that frame() sets before a reload.
    scene().tweens().refuseNew(false);
    if (SceneObject* camera = m_parts->assetManager->instantiate("Assets/Bundles/scene/cameraRoot"))
        camera->setName("cameraRoot");  // the name by which everybody looks for it
    LoadingProgress* const screen = m_start->CreateLoadingScreen();
    if (!screen) giveUp("common.uab");
    return *screen;
}

void Loader::giveUp(std::string_view pack) {
    // Stored before the throw, so that failure() can tell the reason after the exception has left
    // the loader.
    m_failure =
        fmt::format("A part of the game is missing or damaged: {}. Please install the game again.", pack);
    m_engine->close();
    throw std::runtime_error(m_failure);
}

// ---- The game server ----------------------------------------------------------------------------

void Loader::connectServer() {
    m_parts->server->OnPlayerId.connect(
        *this, [this](const std::string& id) { m_game->installation.SaveShortUserID(id); });
    m_parts->server->onReply<Protocol::ReplyUTC>(
        *this, [this](const Protocol::ReplyUTC& reply) { m_serverTime = reply.UTCnowMs; });
    m_parts->server->onReply<Protocol::ReplyLocation>(*this, [this](const Protocol::ReplyLocation& reply) {
        // Only players in Europe have to agree to the terms. The marker says that this player needn't
        // be asked.
        if (!reply.europe) m_game->installation.writeMarker("gdpr");
    });
}

void Loader::askServer() {
    m_parts->server->sendRequest(Protocol::RequestUTC());
    if (!m_game->installation.hasMarker("gdpr")) m_parts->server->sendRequest(Protocol::RequestLocation());
}

// ---- Whose state it is --------------------------------------------------------------------------

// A state that was damaged, or that no game has ever written, is given up when there is no good copy of it
// either: the player begins anew under a new id.
void Loader::VerifyWhiteBoardData() {
    // Shared, because the worker may still be making the copy when this function has returned.
    const auto own = std::make_shared<Whiteboard>(m_engine->writable, m_engine->crashes);
    Whiteboard& scratch = *own;
    const auto written = [&] { return scratch.HaveData(QUEST_AREA) && scratch.HaveData(QUEST_DAY); };
    const Whiteboard::LoadResult result = scratch.Load();
    const Path idFile = m_engine->writable / "uid.txt";
    // A failed checksum counts as damage only if there is an id file to replace.
    const bool damaged = result == Whiteboard::LoadResult::CrcFailure && isThere(idFile);
    const bool loaded = result == Whiteboard::LoadResult::Success;
    // The good copy is saved at once, so that it becomes the state which the game loads.
    if (loaded && !written() && scratch.LoadCopy()) scratch.Save();
    if (loaded && written()) {
        m_engine->worker.start([own] { own->KeepCopy(); });  // the running game keeps copies in the same way
        return;
    }
    // Goes on with a damaged state, or with one that loaded but still lacks the quest entries. Any
    // other result leaves the files as they are.
    if (!damaged && !loaded) return;
    // The server still has the state of the player with this number.
    const Installation before(
        m_engine->writable, m_engine->device.appVersion(), m_engine->clock, m_engine->crashes);
    // The key is set before the report below, so that the report can carry the old number.
    if (before.ShortUserID() > 0)
        m_engine->crashes.setKey(
            "Old player", Installation::ConvertNumberToAlphaNumeric(before.ShortUserID()));
    m_engine->crashes.reportException(
        damaged ? "Crc Check Failed, reseting installid" : "Whiteboard checksum failed, reseting installid");
    replaceFile(idFile, Guid::random().text());
    scratch.DeleteFile();
}

void Loader::Reload() {
    logInfo("<debug quorb> RELOADING GAME");
    m_reloads = true;
}

void Loader::frame() {
    // The server's time is written to the disk, so it is taken once a frame, however often a server tells it.
    if (const auto told = std::exchange(m_serverTime, std::nullopt))
        m_parts->clock->onServerUTCRecieved(*told);
    // The flag is cleared before the work, so a Reload() called during it counts for the next
    // frame.
    if (!std::exchange(m_reloads, false)) return;
    scene().tweens().cancelAll();
    // Whatever is taken down below can't start new tweens; loadGame() allows them again.
    scene().tweens().refuseNew(true);
    m_parts->clock->OnReload();
    scene().clear();
    m_start.reset();
    m_game.reset();
    m_parts->assetManager->OnReload();
    // The new screen has no version check set, so its next frame goes straight to this step.
    loadGame().OnUpdate.emplace_back([this] { m_start->PreLoadResources(); });
}
