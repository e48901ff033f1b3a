// Robots in the real game.

#include "game/GameStage.h"

#include "QALevelAutoTesting.h"
#include "QAQuestAutoTesting.h"
#include "QATestRunner.h"
#include "quests/QuestsManager.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

class RobotsTest : public testing::Test {
protected:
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
    int rows = 0;
    runner.OnResult.connect([&](const QAStep& step, bool held) {
        ++rows;
        EXPECT_TRUE(held) << "row " << rows << ": " << step.press << ", " << step.there << " " << step.text;
    });
    stage.driver.waitFor(
        "the scripts' end", [&] { return runner.done(); }, 600);
    stage.driver.wait(0.2);
    EXPECT_TRUE(std::filesystem::exists(stage.engine.writable / "the first quest.png"));
}

TEST_F(RobotsTest, AScriptGoesOnAfterARowThatDoesNotHold) {
    static constexpr QAStep steps[] = {{.press = "Nobody", .wait = 1}, {.there = "GDPR(Clone)"},
        {.wait = 1, .there = "GDPR(Clone)", .text = "?"}};
    auto& runner = object.add<QATestRunner>();
    runner.play(steps);
    std::vector<bool> results;
    runner.OnResult.connect([&](const QAStep&, bool held) { results.push_back(held); });
    stage.driver.waitFor("its end", [&] { return runner.done(); });
    EXPECT_THAT(results, testing::ElementsAre(false, true, false));
}

}  // namespace
