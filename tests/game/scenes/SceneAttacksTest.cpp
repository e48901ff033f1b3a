// Players press things during a scene, and other things happen meanwhile. The scene must end all the same,
// and cost the right number of stars.

#include "GameServer.h"
#include "GameStage.h"
#include "departments/Players.h"
#include "render/Window.h"

#include "Story.h"
#include "content/AssetManager.h"
#include "meta/MetaGame.h"
#include "net/ServerConnect.h"
#include "quests/QuestsManager.h"
#include "saved_games/WhiteboardMirror.h"
#include "widgets/KeyBoardPluginComponent.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

// A player with two stars lets the landing be mended for one of them.
class Landing : public GameStage {
public:
    // Returns in the middle of the scene, with its first line waiting for a press. The opening has
    // to be watched first, since the button that starts quest 110010 is pressed only after it. An
    // empty `server` is the default for tests that need none.
    explicit Landing(const std::string& server = {})
        : GameStage({.wholeIsland = true, .story = true, .gameServer = server}) {
        watchScene(driver);
        waitForQuests(driver);
        driver.wait(1);
        driver.press(*driver.need("110010").find("ButtonDoIt"));
        driver.waitFor("its scene", [&] { return island().IsPlayingQuest(); });
        driver.waitFor("its first line", [&] { return shown("TransparentButton"); });
    }
    // Plays whatever is left of the scene before it checks. Two stars less one leaves 1, so 2
    // would mean an unpaid scene and 0 one that was paid for twice.
    void expectMended() {
        watchScene(driver);
        EXPECT_EQ(valueOf(STARS), 1);
        EXPECT_EQ(game().whiteboard.valueOf("LandingJetty_State"), 1);
        waitForQuests(driver);
    }
};

// Something that happens to the player during a scene. The lambdas below capture nothing, so they
// convert to this plain function pointer and the table can be constexpr. PrintTo makes a failure
// show the name.
struct Attack {
    const char* name;
    void (*happens)(Landing& stage);
    friend void PrintTo(const Attack& attack, std::ostream* out) { *out << attack.name; }
};
constexpr Attack attacks[] = {
    {"TheBackKey", [](Landing& stage) { stage.driver.pressKey(Key::back); }},
    {"TwoFingers",
        [](Landing& stage) {
            // The scene itself may move the camera, except while a line waits for the player's press.
            const bool still = stage.shown("TransparentButton");
            const glm::vec3 seen = stage.island().camera()->GetCameraPosition();
            // The fingers go down at (160, 60) and (170, 60), ten apart. Finger 1 then moves to
            // (10, 150), so they spread widely, which would move the camera if the scene let the
            // gesture through.
            for (const int finger : {1, 2}) stage.engine.input.press({150 + 10 * finger, 60}, finger);
            stage.driver.wait(0.1);
            stage.engine.input.move({10, 150}, 1);
            stage.driver.wait(0.1);
            for (const int finger : {1, 2}) stage.engine.input.release(finger);
            // `still` was taken before the fingers went down. If no line was waiting then, the
            // camera is free to differ.
            EXPECT_TRUE(!still || stage.island().camera()->GetCameraPosition() == seen);
        }},
    {"AnHourAway",
        [](Landing& stage) {
            stage.engine.scene.tellPaused(true);
            stage.engine.frame(3600);
            stage.engine.scene.tellPaused(false);
        }},
    {"AnotherWindow",
        [](Landing& stage) {
            const glm::ivec2 before = stage.engine.window.picture().size;
            // This happens many times in one scene, so the sizes alternate: a width of 480 becomes
            // 640x480, and every other width becomes 480x270. Each call therefore really changes
            // the size.
            stage.engine.window.resize(before.x == 480 ? glm::ivec2(640, 480) : glm::ivec2(480, 270));
        }},
};

TEST(SceneLines, ADoubleTapTakesOne) {
    Landing stage;
    const auto line = [&] { return stage.textOf("bg_text"); };
    stage.driver.wait(1);
    const std::string first = line();
    stage.driver.press("TransparentButton");
    const std::string second = line();
    EXPECT_NE(second, first);
    // There is no wait before this press, so it counts as part of the same tap and the line must
    // stay. Half a second later a press is taken again.
    stage.driver.press("TransparentButton");
    EXPECT_EQ(line(), second);
    stage.driver.wait(0.5);
    stage.driver.press("TransparentButton");
    EXPECT_NE(line(), second);
}

class WhoWatches : public testing::TestWithParam<Attack> {};
INSTANTIATE_TEST_SUITE_P(With, WhoWatches, testing::ValuesIn(attacks));

TEST_P(WhoWatches, SeesTheEndAndPaysOnce) {
    Landing stage;
    // Each round lets the attack happen, waits 0.7 s and then answers as a player would. The wait
    // is longer than the half second after which ADoubleTapTakesOne expects a press to count. A
    // scene that still plays after 60 rounds has hung.
    for (int moment = 0; stage.island().IsPlayingQuest(); ++moment) {
        ASSERT_LT(moment, 60);
        GetParam().happens(stage);
        stage.driver.wait(0.7);
        if (auto* name = stage.engine.scene.get<KeyBoardPluginComponent>(); name && name->text().empty())
            name->setText("Mia");
        for (const char* button : {"ButtonOK", "TransparentButton"})
            if (stage.shown(button)) stage.driver.press(button);
    }
    stage.expectMended();
}

// ---- Two copies of the player's state -----------------------------------------------------------

constexpr std::string_view question = "Synchronization(Clone)";

// Gives the server another copy of the player's state, which leads to a conflict at once.
void bringConflict(GameServer& server, GameStage& stage) {
    const int player = Players::numberOf(stage.game().installation.InstallId());
    stage.driver.wait(2);  // by then the server has the first copy
    Json other = server.player(player).data;
    // Only these two values change; update keeps the rest of the copy that the server already has.
    // The 9 stars tell this copy from the player's own.
    other["whiteBoard"].update({{"CURRENT_LEVEL", 7}, {"STARS", 9}});
    server.setData(player, other);
    stage.game().feature<WhiteboardMirror>()->syncronizeWhiteboardDataWithServer();
    stage.driver.wait(2);
}

TEST(ConflictInTheOpening, WaitsForItsEnd) {
    GameServer server;
    GameStage stage({.wholeIsland = true, .story = true, .gameServer = server.url()});
    bringConflict(server, stage);
    // Over four seconds have passed with the conflict at hand, yet the opening still plays. The
    // question may come only after it.
    EXPECT_TRUE(stage.island().IsPlayingQuest());
    watchScene(stage.driver);
    stage.driver.waitFor("the question", [&] { return stage.shown(question); });
}

class Conflict : public testing::Test {
protected:
    // Must stay above `stage`, whose initializer asks it for its url. Members are made in this
    // order and destroyed in reverse, so the server also outlives the stage.
    GameServer server;
    Landing stage{server.url()};

    void meet() {
        bringConflict(server, stage);
        EXPECT_TRUE(stage.shown(question));
    }
    void choose(std::string_view button) {
        stage.press(button);
        stage.driver.type("Confirm");
        stage.driver.wait(0.2);
        stage.press("ButtonOK");
    }
};

TEST_F(Conflict, HoldsTheSceneAndItsStarsUntilItIsDecided) {
    meet();
    EXPECT_FALSE(stage.island().IsPlayingQuest());
    stage.game().SaveWhiteboardData();  // the scene is over, so this is saved
    // A second game started from the same writable folder sees what a player would find after
    // quitting now: both stars and an unfinished step.
    GameStage cut({.firstScreen = true, .story = true, .player = stage.engine.writable});
    EXPECT_EQ(cut.valueOf(STARS), 2);
    EXPECT_FALSE(cut.game().feature<QuestsManager>()->IsQuestStepFinished(110010, 1));
    choose("KeepCurrGameBtn");
    EXPECT_TRUE(stage.island().IsPlayingQuest());
    stage.expectMended();
}

TEST_F(Conflict, IsAskedInFrontOfAScreenThatTheSceneHasMadeDark) {
    stage.game().assetManager.OpenPopup("Assets/Bundles/popup/BlackScreenText");
    meet();
    stage.press("CloseBtn");
    EXPECT_FALSE(stage.shown(question));
}

TEST_F(Conflict, EndsTheSceneWhenTheOtherCopyIsTaken) {
    meet();
    choose("LoadGameBtn");
    stage.driver.waitFor("the game again", [&] { return stage.shown("CanvasSplashScreen(Clone)"); });
    // These are the stars that bringConflict gave the other copy, with nothing taken off for the
    // interrupted scene.
    EXPECT_EQ(stage.valueOf(STARS), 9);
    EXPECT_FALSE(stage.game().feature<QuestsManager>()->IsQuestStepFinished(110010, 1));
}

}  // namespace
