// Robots that play the real game, and their mails.

#include "GameStage.h"

#include "QALevelAutoTesting.h"
#include "QAQuestAutoTesting.h"
#include "QATestRunner.h"
#include "TestMailServer.h"
#include "quests/QuestsManager.h"
#include "ui/Presses.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

class RobotsTest : public testing::Test {
protected:
    // The object is created in the stage's scene, so the stage has to be declared first. It
    // carries the robots and must therefore outlast the reloads of scenes. With this frame length
    // a second of play takes 15 frames.
    RobotsTest() {
        stage.driver.setFrame(1.0 / 15);
        object.surviveReload();
    }
    GameStage stage{{.firstScreen = true, .agreed = false, .lessons = true, .story = true}};
    SceneObject& object = stage.engine.scene.create("QA");
};

TEST_F(RobotsTest, PlayFromTheFirstScreenThroughTheFirstQuests) {
    auto& robot = object.add<QAQuestAutoTesting>();
    robot.seed(1);
    object.add<QALevelAutoTesting>();
    std::vector<std::pair<int, int>> steps;
    // Connected before any frame runs, so that no step is missed. Expected is step 1 of each of
    // the three quests, in their order.
    robot.OnStep.connect([&](int id, int step) { steps.emplace_back(id, step); });
    stage.driver.waitFor(
        "three quests", [&] { return robot.quests() >= 3; }, 3600);
    EXPECT_THAT(steps,
        testing::ElementsAre(testing::Pair(110010, 1), testing::Pair(110020, 1), testing::Pair(110030, 1)));
    EXPECT_GE(stage.valueOf(CURRENT_LEVEL), 4);  // each quest costs a star
}

TEST_F(RobotsTest, ScriptsOfTheOpeningHold) {
    object.add<QALevelAutoTesting>();
    auto& runner = object.add<QATestRunner>();
    runner.play(scriptOfOpening());
    runner.play(scriptOfFirstQuest());
    // Counts on through both scripts, from 1, so that a failure names the row by its place in the
    // two together.
    int rows = 0;
    runner.OnResult.connect([&](const QAStep& step, bool held) {
        ++rows;
        EXPECT_TRUE(held) << "row " << rows << ": " << step.press << ", " << step.there << " " << step.text;
    });
    stage.driver.waitFor(
        "the scripts' end", [&] { return runner.done(); }, 600);
    // Gives the picture a few more frames to reach the disk after the last row.
    stage.driver.wait(0.2);
    EXPECT_TRUE(std::filesystem::exists(stage.engine.writable / "the first quest.png"));
}

TEST_F(RobotsTest, AScriptGoesOnAfterARowThatDoesNotHold) {
    // The first row presses something that isn't there and fails, the second finds its object, and
    // the third finds the same object without the text "?" and fails. Three results show that the
    // first failure didn't stop the runner.
    static constexpr QAStep steps[] = {{.press = "Nobody", .wait = 1}, {.there = "GDPR(Clone)"},
        {.wait = 1, .there = "GDPR(Clone)", .text = "?"}};
    auto& runner = object.add<QATestRunner>();
    runner.play(steps);
    std::vector<bool> results;
    runner.OnResult.connect([&](const QAStep&, bool held) { results.push_back(held); });
    stage.driver.waitFor("its end", [&] { return runner.done(); });
    EXPECT_THAT(results, testing::ElementsAre(false, true, false));
}

TEST_F(RobotsTest, WhoHasComeToTheEndSendsOneReport) {
    const TestMailServer server;
    auto& robot = object.add<QAQuestAutoTesting>();
    robot.mail = server.settings;
    // Three frames, in which the robot can start with its mail settings in place before the game's
    // values change.
    stage.driver.wait(0.2);
    stage.set(CURRENT_LEVEL, 9999);  // above the last level
    stage.driver.wait(4);
    EXPECT_EQ(server.inbox(), "nothing");  // mail comes only once a quest and a chapter are over
    // Day 2 and one ended quest are what the report was waiting for. They return in its summary as
    // one chapter and one quest, beside the level, 9999, just as it was set.
    stage.set(QUEST_DAY, 2);
    stage.game().feature<QuestsManager>()->OnQuestEnded(110010);
    stage.driver.wait(8);
    const std::string model = stage.engine.device.model(), id = stage.game().installation.InstallId();
    EXPECT_EQ(server.inbox(),
        "robot@example.org to ana@example.org: Quests tests - " + model +
            "\nTest completed!\n\nClient ver 1.0.0\nDevice name\\model " + model + "\n InstalID " + id +
            "\nTest Summary:\nLevels completed - 9999\nAreas played - 1\nChapters played - 1\nQuests "
            "completed - 1");
}

TEST_F(RobotsTest, ASceneThatStandsStillIsReported) {
    const TestMailServer server;
    auto& robot = object.add<QAQuestAutoTesting>();
    robot.mail = server.settings;
    stage.driver.wait(0.2);
    // Presses stay off as long as this object lives, which is to the end of the test, so the robot
    // can't press its way on.
    const PressesOff nothingHelps(stage.engine.presses);
    // Announces step 3 of this quest and no step after it. The report has to name both numbers.
    stage.game().feature<QuestsManager>()->OnQuestStepStarted(110240, 3, 0);
    // The two waits close in on the limit: no mail 10 seconds before FailTime is over, and a
    // report at the latest 10 seconds after it.
    stage.driver.wait(QAQuestAutoTesting::FailTime - 10);
    EXPECT_EQ(server.inbox(), "nothing");
    stage.driver.wait(20);
    EXPECT_THAT(server.inbox(),
        testing::HasSubstr(
            "Device is not making any progress\nFailed Test!\n Last Quest 110240 at Step: 3\n"));
}

}  // namespace
