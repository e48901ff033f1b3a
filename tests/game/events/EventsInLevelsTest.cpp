// What a player sees of live events: on the island, before a level, when he is about to lose it, and when he
// has won.

#include "GameStage.h"

#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "player/MonotonicTimer.h"
#include "player/ids/LevelIds.h"
#include "ui/Image.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

class EventsInLevelsTest : public testing::Test, protected GameStage {
protected:
    EventsInLevelsTest()
        : GameStage({.pictures = programFolder() / "pictures/events",
              .screen = {.width = 960, .height = 432},
              .wholeIsland = true}) {}
    void come(std::int64_t utcSeconds) {
        set(CURRENT_LEVEL, 8);
        engine.clock.setUtc(utcSeconds * 1000);
        game().clock.onServerUTCRecieved(utcSeconds * 1000);
        game().feature<GameEventsManager>()->checkEvents();
    }
    void win() { game().levelMoments.won(PlayedLevel{}); }
};

TEST_F(EventsInLevelsTest, AStreakIsAnnouncedShownAndMissed) {
    come(1'798'524'000);  // 2026-12-29
    driver.waitFor("the news", [this] { return shown("SpecialEventWinStreakPopup_v2(Clone)"); });
    driver.wait(1);
    driver.picture("announced");
    EXPECT_FALSE(shown("ButtonClose"));
    driver.pressKey(Key::back);  // the popup can't be closed in any other way
    driver.waitFor("the level", [this] { return shown("SpecialEventWinStreak(Clone)"); });
    driver.wait(1);
    driver.picture("before");
    press("ButtonInfo");
    driver.wait(1);
    driver.picture("guide");
    EXPECT_TRUE(shown("WinStreakGuide(Clone)"));
    press("WinStreakGuide(Clone)/Panel/ButtonClose");
    press("ButtonClose");
    win();
    win();
    driver.wait(1);
    driver.picture("button");
    press("SpecialEventWinStreak");  // on the island, this popup can be closed
    press("ButtonClose");
    press("ButtonPlay");
    driver.wait(1);
    driver.picture("two-in-a-row");
    press("ButtonPlay");
    LevelPlayer(driver).waitForBoard();
    EXPECT_TRUE(LevelPlayer(driver).play(1));
    driver.wait(2);
    press("ButtonSettings");
    press("OutButton");
    driver.wait(1);
    driver.picture("quit");
    ASSERT_TRUE(shown("TreasureHuntQuit(Clone)"));
    EXPECT_TRUE(driver.need("TreasureHuntQuit(Clone)").find("GameObjectChest02")->active());
}

TEST_F(EventsInLevelsTest, AHeartOfTheSpringIsGivenWhereItWasWon) {
    come(1'798'804'800);  // 2027-01-01 12:00
    driver.waitFor("the news", [this] { return shown("SpecialEventInfinityPopup_v2(Clone)"); });
    driver.wait(1);
    driver.picture("spring");
    press("ContinueButton");
    driver.wait(1);
    driver.picture("spring-before");
    EXPECT_TRUE(shown("SpecialEventInfinity(Clone)"));
    press("ButtonPlay");
    LevelPlayer(driver).waitForBoard();
    const int lives = valueOf(INFINITIVE_LIVES_TIMEOUT);
    win();
    win();
    LevelPlayer(driver).win();
    driver.waitFor(
        "how far he is", [this] { return shown("SpecialEventInfinityWin(Clone)"); }, 60);
    const Image& bar = *driver.need("SpecialEventInfinityWin(Clone)").findBelow("ProgressBar")->get<Image>();
    EXPECT_EQ(bar.fillAmount(), 0);
    driver.wait(2);
    EXPECT_FLOAT_EQ(bar.fillAmount(), 3.f / 7);
    press("ButtonContinue");
    driver.waitFor(
        "the prize", [this] { return driver.pressable("Reward(Clone)/Panel/ButtonClose") != nullptr; });
    driver.wait(0.5);
    driver.picture("prize");
    EXPECT_EQ(game().Mode(), GameMode::Core);
    press("Reward(Clone)/Panel/ButtonClose");
    driver.waitFor("the island", [this] { return game().Mode() == GameMode::Metagame; });
    EXPECT_GT(valueOf(INFINITIVE_LIVES_TIMEOUT), lives);
}

}  // namespace
