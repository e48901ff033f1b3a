#include "app/LevelPlayer.h"
#include "game/GameStage.h"
#include "level/LevelManager.h"

#include <gtest/gtest.h>

using enum WhiteboardPredefinedId;

namespace {

class LevelTest : public testing::Test {
protected:
    GameStage stage;
    Game& game = stage.game();
    Driver& driver = stage.driver;
    LevelPlayer player{driver, game};

    void start() {
        ASSERT_TRUE(game.SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
    }
    int value(WhiteboardPredefinedId id) { return game.whiteboard.valueOf(id); }
    void untilOnIsland() {
        driver.waitFor("the island", [this] { return game.Mode() == GameMode::Metagame; });
    }
};

TEST_F(LevelTest, AWonLevelPaysOnceAndLeadsBackToTheIsland) {
    const int coins = value(COINS), stars = value(STARS);
    start();
    player.playToEnd();
    driver.waitFor("the payment", [this] { return value(CURRENT_LEVEL) == 2; });
    const int paid = value(COINS);
    EXPECT_GT(paid, coins);
    EXPECT_EQ(value(STARS), stars + 1);
    driver.waitFor(
        "the reward", [this] { return driver.find("WinPopupNew3(Clone)") != nullptr; }, 60);
    driver.wait(1);
    driver.press("ButtonContinue");
    driver.press("ButtonContinue");
    untilOnIsland();
    EXPECT_EQ(value(COINS), paid);
    EXPECT_EQ(value(CURRENT_LEVEL), 2);
    EXPECT_EQ(value(LIVES), 7);
    EXPECT_FALSE(driver.find("levelUICurrent"));
}

}  // namespace
