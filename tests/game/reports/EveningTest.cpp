// Plays an evening. The file evening.txt beside this one holds what the back office hears of it, line
// by line.

#include "game/reports/Reported.h"

#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "Story.h"
#include "base/Log.h"
#include "level/LevelManager.h"
#include "text/Text.h"
#include "widgets/KeyBoardPluginComponent.h"

namespace {

// A player who plays one level after another, and does everything that the game asks for in between.
class Player {
public:
    explicit Player(GameStage& stage) : m_stage(stage), m_driver(stage.driver), m_level(stage.driver) {
        m_driver.setFrame(1.0 / 15);
    }
    void winLevel() {
        reachBoard();
        m_level.win();
        until("the island", [this] { return m_stage.game().Mode() == GameMode::Metagame; });
    }
    void beginLevel() {
        reachBoard();
        m_level.play(1);
        m_level.waitForBoard();
    }
    void press(std::string_view button) {
        m_driver.waitFor(button, [&] { return m_driver.pressable(button) != nullptr; });
        m_driver.wait(0.5);  // the popup may still be moving in
        m_driver.press(button);
    }
    void openQuests() {
        until("the quests", [this] { return m_stage.shown("QuestPopupV4(Clone)"); }, {"ButtonQuest"});
        m_driver.picture("quests");
    }
    void mendSomething() {
        openQuests();
        press("ButtonDoIt");
        m_driver.wait(1.5);
        watchScene(m_driver);
    }

private:
    using Ways = std::vector<std::string_view>;

    void reachBoard() {
        const auto there = [this] {
            LevelManager* level = LevelManager::of(m_stage.engine.scene);
            return level && level->board() && !level->board()->IsGameFinished() &&
                   (level->boardRests() || m_stage.shown("Hand_Tap(Clone)"));
        };
        until("a board", there,
            {"QuestPopupV4(Clone)/Panel/Button", "ButtonPlay", "ButtonPlayHard", "BoosterHolder01",
                "ButtonQuest", "ButtonDoIt"});
        m_level.waitForBoard();
    }

    // Presses the buttons that the game asks for, or else those that lead on, until `isSo`.
    void until(std::string_view what, const std::function<bool()>& isSo, const Ways& there = {}) {
        constexpr Seconds longest = 100, between = 0.4;
        Ways ways = {"UpdateButton", "ButtonV", "ButtonOK", "SkipButton", "TransparentButton",
            "TutorialBuble(Clone)/Button", "ButtonContinue", "ButtonReward", "ButtonNotNow", "ButtonX"};
        ways.insert(ways.end(), there.begin(), there.end());
        ways.push_back("ButtonClose");
        std::string pressed;
        for (Seconds waited = 0; !isSo(); waited += between) {
            if (waited > longest) {
                m_driver.picture("stuck");
                throw std::runtime_error(fmt::format("never {}, after{}", what, pressed));
            }
            m_driver.wait(between);
            if (auto* name = m_stage.engine.scene.get<KeyBoardPluginComponent>();
                name && name->text().empty())
                name->setText("Mia");
            const auto way =
                std::ranges::find_if(ways, [this](auto each) { return m_driver.pressable(each) != nullptr; });
            if (way == ways.end() || isSo()) continue;
            m_driver.press(*way);
            pressed += fmt::format(" {}", *way);
        }
    }

    GameStage& m_stage;
    Driver& m_driver;
    LevelPlayer m_level;
};

// The reported events in their order, without details that change often: how well the player did, what the
// levels ask for, and the machine.
std::vector<std::string> outlineOf(const std::string& story) {
    std::vector<std::string> lines;
    for (std::string_view line : split(story, '\n')) {
        if (line.starts_with("LOGIN")) line = "LOGIN";
        const bool popped = line.find(" comes [Game levels]") != line.npos ||
                            line.find("rainbow pearls is used") != line.npos;
        if (popped) continue;
        std::string& plain = lines.emplace_back();
        for (const char letter : line)
            if (letter < '0' || letter > '9')
                plain += letter;
            else if (!plain.ends_with('#'))
                plain += '#';
    }
    return lines;
}

class EveningTest : public Reported {
protected:
    GameStageOptions evening(const Path& player = {}) {
        return with({.pictures = programFolder() / "pictures" / "evening",
            .firstScreen = true,
            .agreed = false,
            .lessons = true,
            .story = true,
            .player = player,
            .gameServer = server.url(),
            .localStore = contentFolder() / "../docs/local-store.json"});
    }
};

TEST_F(EveningTest, ReadsAsAStory) {
    const TemporaryFolder kept;
    std::string log;
    const int sink = addLogSink([&](LogLevel, const std::string& message) { log += message + "\n"; });
    {
        GameStage stage(evening());
        Player player(stage);
        for (int level = 1; level <= 10; ++level) {
            player.winLevel();
            if (level == 1 || level == 5) player.mendSomething();
        }
        player.beginLevel();
        for (const char* button :
            {"ButtonSettings", "OutButton", "QuitRegular(Clone)/Panel/popup/ButtonPlay", "ButtonClose"})
            player.press(button);
        player.openQuests();
        for (const char* button : {"QuestPopupV4(Clone)/Panel2/TopRight/ButtonCoins", "BtnG", "ButtonX"})
            player.press(button);
        player.beginLevel();
        stage.driver.wait(6);  // then the program ends, as if the battery were empty
        copyFolder(stage.engine.writable, kept / "player");
    }
    GameStage next(evening(kept / "player"));
    next.driver.wait(10);
    removeLogSink(sink);
    const Installation& player = next.game().installation;
    EXPECT_EQ(log.find(player.InstallId()), log.npos) << "whoever reads the log could play as this player";
    EXPECT_NE(
        log.find("Player " + Installation::ConvertNumberToAlphaNumeric(player.ShortUserID())), log.npos);

    const Path heard = programFolder() / "pictures" / "evening.txt";
    replaceFile(heard, bytesOf(story()));
    const auto known = readTextFile(contentFolder() / "../tests/game/reports/evening.txt");
    EXPECT_EQ(outlineOf(story()), outlineOf(known.value_or("")))
        << "If all of it is meant, copy " << heard << " to this file's folder.";
}

}  // namespace
