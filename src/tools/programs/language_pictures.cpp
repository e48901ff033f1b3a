// Shows the screens with the most words in one language, for whoever translates: a picture of each, and a
// line for each text that is hard to read. Languages are numbered as in SupportedLanguage.json.

#include "GameStage.h"
#include "TextFaults.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/StoryIds.h"

#include "Board.h"
#include "LevelPlayer.h"
#include "Story.h"
#include "base/Usage.h"
#include "data/Bytes.h"
#include "meta/MetaGame.h"
#include "widgets/TextLanguage.h"

#include <fmt/format.h>

#include <cstdio>
#include <set>

using enum WhiteboardPredefinedId;

namespace {

// Leads one new player through the game in a fixed order and looks at the texts of each screen on
// the way. Each stop presses buttons on the screen that the stop before it left open, so a step
// can't be moved or left out without a look at its neighbours. The values set in between, such as
// lives and level, bring up screens that a new player wouldn't meet so soon.
class Reader {
public:
    Reader(const Path& pictures, const ScreenSettings& screen, const Path& player)
        : m_stage({.pictures = pictures,
              .screen = screen,
              .wholeIsland = true,
              .story = true,
              .player = player,
              .servers = {{"support", "help@example.org"}, {"help", "https://example.org"},
                  // This server gets data of the player, so the game shows the text about that.
                  {"push", "http://push.invalid/"}},
              .storeId = "island"}) {}

    bool readAll() {  // true if all texts are easy to read
        Driver& driver = m_stage.driver;
        watchScene(driver);
        waitForQuests(driver);
        look("first quest", 2);
        m_stage.press("ButtonDoIt");  // the lesson has no other way out
        driver.wait(1.5);
        watchScene(driver);
        waitForQuests(driver);
        look("quests", 2);
        m_stage.press("QuestPopupV4(Clone)/Panel/Button");
        look("island", 1);
        open("settings", "ButtonSettings");
        open("languages", "ButtonLanguages");
        m_stage.press("languages(Clone)/Panel/CloseButton");
        open("privacy", "BTNprivacy");
        m_stage.press("Privacy(Clone)/Panel/ButtonClose");
        open("name", "ButtonChangeName");
        m_stage.press("CanvasInsertNameSettings(Clone)/Panel/CloseButton");
        open("letter to us", "ButtonHelp");
        m_stage.press("Support(Clone)/Panel/ButtonClose");
        // The button of the map is shown only after its visibility is worked out again, so the
        // value must be set before that call.
        m_stage.set(MAP_TUTORIAL_COMPLETED, 1);
        m_stage.island().display().UpdateMapPopupButtonVisibility(true);
        open("map", "ButtonMap");
        // Escape closes the popup, and the half second lets it go before the next button is
        // pressed.
        driver.pressKey(Key::escape);
        driver.wait(0.5);
        open("shop", "ButtonCoins");
        driver.pressKey(Key::escape);
        driver.wait(0.5);
        playLevel();
        // Without lives, the same button that led to the level before now brings the screen that
        // says so. This has to come after the level that is won.
        m_stage.set(LIVES, 0);
        open("no lives", "ButtonPlay");
        driver.pressKey(Key::escape);
        // From here on he counts as a player at level 19. The gifts aren't opened by a button:
        // takeGift waits until each popup comes by itself once its value is set.
        m_stage.set(CURRENT_LEVEL, 19);
        takeGift("daily gift", "dailyBonus(Clone)", "dailyBonus(Clone)/Panel/Button");
        m_stage.game().whiteboard.SetKeyValue("GIFT_FOR_COMING_BACK", 1);
        takeGift("welcome back", "WelcomeBack(Clone)", "ButtonAnother");
        m_stage.set(FB_CONNECTION_REWARD, 1);
        takeGift("signed in", "Congratulations(Clone)", "Congratulations(Clone)/Panel/ButtonClose");
        open("shop of a later level", "ButtonCoins");
        open("whole shop", "MoreOffers(Clone)");
        open("a pack for coins", "ShopV3(Clone)/Panel/Ground/ExtendedScroll/Window/Content/"
                                 "BoosterPacksHolder/holder/singleCoinBooster(Clone)/ButtonRefill");
        // The pack lies over the shop, so it takes one escape for each of the two.
        for (int popup = 0; popup < 2; ++popup) {
            driver.pressKey(Key::escape);
            driver.wait(0.5);
        }
        failLevel();
        return m_told.empty();
    }

private:
    // Starts on the island and ends there with the quests closed, so that readAll finds the
    // island's buttons free again.
    void playLevel() {
        Driver& driver = m_stage.driver;
        open("before the level", "ButtonPlay");
        // The button has the same name on the island and on the screen before the level: the first
        // press opened that screen, and this one starts the level.
        m_stage.press("ButtonPlay");
        LevelPlayer level(driver);
        level.waitForBoard();
        look("level", 0.5);
        level.win();
        driver.waitFor(
            "the win", [&] { return m_stage.shown("WinPopupNew3(Clone)"); }, 60);
        look("win", 1.5);
        m_stage.press("ButtonContinue");
        driver.waitFor("the island", [&] { return m_stage.game().Mode() == GameMode::Metagame; });
        waitForQuests(driver);
        driver.wait(1);
        m_stage.press("QuestPopupV4(Clone)/Panel/Button");
    }

    // Loses a level that offers more to choose than the first one.
    void failLevel() {
        Driver& driver = m_stage.driver;
        // Goes straight into the level, because the button on the island stops at the screen about
        // missing lives once there are none.
        m_stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        LevelPlayer level(driver);
        level.waitForBoard();
        level.play(1);  // before the first tap one may leave without a question
        level.waitForBoard();
        open("settings in a level", "ButtonSettings");
        open("giving up", "OutButton");
        driver.pressKey(Key::escape);
        driver.wait(0.5);
        level.lose();
        // Which of the two popups comes depends on the level, so either ends the wait.
        driver.waitFor("the end", [&] {
            return m_stage.shown("OutOfMovesHard(Clone)") || m_stage.shown("OutOfMovesRegular(Clone)");
        });
        look("out of moves", 1);
    }

    // Waits for a popup that comes unasked, looks at it and closes it. It returns only when the
    // popup is gone, so that the next step doesn't press something beneath it.
    void takeGift(std::string_view what, std::string_view popup, std::string_view button) {
        m_stage.driver.waitFor(what, [&] { return m_stage.shown(popup); });
        look(what, 1.5);
        m_stage.press(button);
        m_stage.driver.waitFor("its end", [&] { return !m_stage.shown(popup); });
    }

    void open(std::string_view what, std::string_view button) {
        m_stage.press(button);
        look(what, 0.8);
    }

    // Takes the picture first and then prints the faults. A fault that was told before is left
    // out, even on another screen: one that shows in both "quests" and "island" is printed under
    // "quests" alone.
    void look(std::string_view what, Seconds after) {
        m_stage.driver.wait(after);
        m_stage.driver.picture(what);
        for (std::string& fault : textFaults(m_stage.engine.scene))
            if (m_told.insert(fault).second) fmt::print("{}: {}\n", what, fault);
    }

    GameStage m_stage;
    // Every fault told so far. It keeps the output free of repeats and also decides the result of
    // readAll.
    std::set<std::string> m_told;
};

}  // namespace

constexpr Usage usage{.leastWords = 3, .ways = R"(
language_pictures FOLDER 15 2400x1080    in German: numbers as in SupportedLanguage.json
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int width = 0, height = 0;
    if (!textLanguage(std::atoi(argv[2])) || std::sscanf(argv[3], "%dx%d", &width, &height) != 2)
        return usage.refuse();
    // The folder must outlive the Reader that plays in it. The Reader is a temporary in the return
    // statement, so it is gone before the folder is.
    const TemporaryFolder player;
    ByteWriter language;
    // The language is handed over as a saved choice, one number in a file, which must be there
    // before the stage is made.
    language.i32(std::atoi(argv[2]));
    replaceFile(player / "language.dat", language.written());
    return Reader(argv[1], {.width = width, .height = height}, player.path()).readAll() ? 0 : 1;
}
