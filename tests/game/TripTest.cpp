#include "GameStage.h"
#include "LevelPlayer.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

// The player's values in the saved file, which the next start would find.
struct Saved {
    int level = 0, coins = 0, stars = 0, lives = 0;
    friend auto operator<=>(const Saved&, const Saved&) = default;
};

class TripTest : public testing::Test {
protected:
    Saved saved() {
        Whiteboard file(stage.engine.writable, stage.engine.crashes);
        EXPECT_EQ(file.Load(), Whiteboard::LoadResult::Success);
        return {file.valueOf(CURRENT_LEVEL), file.valueOf(COINS), file.valueOf(STARS), file.valueOf(LIVES)};
    }
    Saved foundAfterACut() {
        GameStage next({.player = stage.engine.writable});
        return {next.valueOf(CURRENT_LEVEL), next.valueOf(COINS), next.valueOf(STARS), next.valueOf(LIVES)};
    }
    void startLevel() {
        stage.press("ButtonPlay");
        stage.press("ButtonPlay");
        player().waitForBoard();
    }

    LevelPlayer player() { return LevelPlayer(stage.driver); }  // plays the levels of the current game

    GameStage stage{{.wholeIsland = true}};
};

// Whenever the program is cut off, the next start finds the level won and paid for, or neither.
TEST_F(TripTest, AWinIsSavedWholeOrNotAtAll) {
    const Saved before = saved();
    startLevel();
    player().playToEnd();
    std::vector<Saved> states = {before};
    stage.driver.waitFor(
        "the reward",
        [&] {
            if (const Saved now = saved(); now != states.back()) states.push_back(now);
            return stage.shown("WinPopupNew3(Clone)");
        },
        60);
    ASSERT_EQ(states.size(), 2);
    EXPECT_EQ(states[1], (Saved{2, stage.valueOf(COINS), before.stars + 1, before.lives}));
    EXPECT_GT(states[1].coins, before.coins);
    EXPECT_EQ(foundAfterACut(), states[1]);
}

TEST_F(TripTest, ALevelCutOffCostsALifeOnce) {
    stage.set(CURRENT_LEVEL, 2);  // the first one can't be lost
    Saved expected = saved();
    startLevel();
    player().play(1);
    expected.level = 2;
    expected.lives -= 1;
    EXPECT_EQ(foundAfterACut(), expected);
}

TEST_F(TripTest, ReloadsLeaveEverythingAsItWas) {
    const Saved before = saved();
    for (int i = 0; i < 10; ++i) {
        stage.game().ReloadGame();
        stage.driver.waitFor("the island again", [&] { return stage.shown("CanvasSplashScreen(Clone)"); });
        stage.press("ButtonPlay");
        stage.driver.waitFor("the island", [&] { return stage.game().Mode() == GameMode::Metagame; });
        if (i % 3 == 0) startLevel();
    }
    EXPECT_EQ(saved(), before);
}

}  // namespace
