#include "GameStage.h"

#include "Game.h"
#include "OwnFolders.h"
#include "Story.h"
#include "content/AssetManager.h"
#include "lessons/BlockersTutorial.h"
#include "lessons/LevelTutorials.h"
#include "level/StockBooster.h"
#include "meta/MetaGame.h"
#include "platform/DeviceServices.h"
#include "platform/LocalStore.h"
#include "player/ids/StoryIds.h"
#include "popups/MovingCameraBlocker.h"
#include "quests/QuestsManager.h"
#include "start/Loader.h"
#include "ui/Text.h"
#include "videos/LocalVideos.h"

namespace {

Engine::Options optionsFor(const Path& folder, const GameStageOptions& options) {
    if (!options.player.empty()) copyFolder(options.player, folder);
    if (options.fetched)
        for (const auto& pack : std::filesystem::recursive_directory_iterator(programFolder() / "server"))
            if (pack.path().extension() == ".uab")
                std::filesystem::create_symlink(pack.path(), folder / pack.path().filename());
    setResourceFolder(programFolder() / "resources");
    if (options.agreed) replaceFile(folder / "gdpr", "agreed");
    FileMap<std::string, std::string> servers = options.servers;
    if (!options.gameServer.empty()) servers["game"] = options.gameServer;
    ScreenSettings screen = options.screen;  // the screen is as large as a phone's, however few points it has
    screen.dpi *= static_cast<float>(screen.height) / static_cast<float>(ScreenSettings().height);
    return {.settings = {.servers = std::move(servers),
                .keys = options.keys,
                .storeId = options.storeId,
                .language = options.language,
                .system = options.system,
                .online = options.online,
                .screen = screen},
        .writable = folder,
        .shipped = options.content.empty() ? programFolder() / "content" : options.content,
        .appVersion = "1.0.0",
        .offScreen = true,
        .openLink = [links = options.links, opens = options.linksOpen](const std::string& url) {
            if (links) links->push_back(url);
            return opens.value_or(links != nullptr);
        }};
}

void skipLessons(Heart& game) {
    if (!game.feature<LevelTutorials>()) return;
    const auto pieces = balanceFrom<std::vector<PieceTutorialData>>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/ItemsNamesAndTutorialText.json"));
    for (const PieceTutorialData& piece : pieces.value()) {
        game.feature<LevelTutorials>()->TutorialComplete(piece.InGameName);
        game.whiteboard.SetKeyValue(Quorb::BlockersTutorial::shownKey(piece.pieceType), 1);
    }
}

}  // namespace

GameStage::GameStage(const GameStageOptions& options)
    : engine(optionsFor(m_folder.path(), options)), driver(engine, options.pictures) {
    if (options.device) options.device(engine.clock);
    if (!options.localStore.empty())
        engine.scene.shared<DeviceServices>().store =
            std::make_unique<LocalStore>(options.localStore, engine.writable, engine.tweens);
    if (options.services) options.services(engine.scene.shared<DeviceServices>());
    if (options.localVideos)
        engine.scene.shared<DeviceServices>().videos = std::make_unique<LocalVideos>(engine.scene);
    std::ranges::copy_if(options.features, std::back_inserter(m_features),
        [&](const FeatureType& each) { return options.story || each.type != typeid(QuestsManager); });
    Loader::begin(engine, m_features);
    driver.waitFor("the first screen", [&] { return shown("CanvasSplashScreen(Clone)"); });
    if (!options.lessons) skipLessons(game());
    // With level 2 won, the opening scene doesn't lead into a level.
    if (options.story && !options.lessons && options.player.empty()) {
        set(WhiteboardPredefinedId::CURRENT_LEVEL, 3);
        set(WhiteboardPredefinedId::STARS, 2);
    }
    if (options.firstScreen) return;
    if (options.wholeIsland) {
        driver.wait(0.1);
        driver.press("ButtonPlay");
        driver.wait(0.1);
        return;
    }
    driver.need("CanvasSplashScreen(Clone)").destroy();
    engine.scene.shared<MovingCameraBlocker>().ResetRefCounter();
    static_cast<Game&>(game()).SwitchToMetaGame();
}

MetaGame& GameStage::island() { return *MetaGame::of(engine.scene); }
LevelManager& GameStage::levelManager() { return *LevelManager::of(engine.scene); }

void GameStage::press(std::string_view object) {
    driver.press(object);
    driver.wait(0.2);
}

std::string GameStage::textOf(std::string_view object) const {
    const Text* text = driver.need(object).getBelow<Text>();
    return text ? text->text() : "";
}

void GameStage::unlockBoosters() {
    for (const StockBooster& booster : stockBoosters()) set(booster.enabledId, 1);
}

void GameStage::travelTo(int island) {
    set(LAST_DISCOVERED_ISLAND, island);
    game().SaveWhiteboardData();
    startAgain(driver);
}
