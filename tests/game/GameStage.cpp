/*
 * Starts the program off screen and brings it to the island in one of two ways. The whole island
 * is reached through the first screen and its play button, as a player would. Otherwise that
 * screen is destroyed and the game switched over directly. Later presses and texts go through the
 * driver.
 */
#include "game/GameStage.h"

#include "app/Loader.h"
#include "meta/MovingCameraBlocker.h"
#include "ui/Text.h"

namespace {

Engine::Options optionsFor(const Path& folder, const ScreenSettings& screen) {
    setResourceFolder(Path(PROGRAM_FOLDER) / "resources");
    // This must be written before the engine exists, so the options are made in its initialiser.
    replaceFile(folder / "gdpr", "agreed");
    return {.settings = {.screen = screen},
        .writable = folder,
        .shipped = Path(PROGRAM_FOLDER) / "content",
        .offScreen = true};
}

}  // namespace

GameStage::GameStage(const Path& pictures, const ScreenSettings& screen, Island island)
    : engine(optionsFor(folder_.path(), screen)), driver(engine, pictures) {
    Loader::begin(engine);
    driver.waitFor("the first screen", [&] { return shown("CanvasSplashScreen(Clone)"); });
    if (island == Island::whole) {
        driver.wait(0.1);
        driver.press("ButtonPlay");
        driver.wait(0.1);
        return;
    }
    driver.need("CanvasSplashScreen(Clone)").destroy();
    MovingCameraBlocker::ResetRefCounter();
    game().SwitchToMetaGame();
}

void GameStage::press(std::string_view object) {
    driver.press(object);
    driver.wait(0.2);
}

std::string GameStage::textOf(std::string_view object) const {
    const Text* text = driver.need(object).getBelow<Text>();
    return text ? text->text() : "";
}
