#include "GameStage.h"
#include "game/reminders/PlannedNotifications.h"
#include "player/ids/BoosterIds.h"
#include "player/ids/StoryIds.h"

#include "Board.h"
#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "events/ChestBoostersReward.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "player/Chest.h"
#include "player/MonotonicTimer.h"
#include "sound/Sounds.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;
using Type = EPieceType;

constexpr std::int64_t day = 86'400'000, eventBegins = 1'798'437'600'000;  // 2026-12-28 at 6

class WinStreakTest : public testing::Test, protected GameStage {
protected:
    WinStreakTest() {
        set(CURRENT_LEVEL, 20);
        comeBack(1);
    }
    GameEventsManager& events() { return *game().feature<GameEventsManager>(); }
    void comeBack(int days) {
        engine.clock.setUtc(eventBegins + days * day);
        game().clock.onServerUTCRecieved(eventBegins + days * day);
        events().checkEvents();
    }
    void start() {
        if (game().Mode() == GameMode::Core) game().BackFromLevelToMeta();
        ASSERT_TRUE(game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
        LevelPlayer(driver).waitForBoard();
    }
    int count(std::initializer_list<EPieceType> types) {
        return static_cast<int>(
            std::ranges::count_if(levelManager().board()->grid().slots(), [&](const Slot* slot) {
                return slot->m_filledWith &&
                       std::ranges::find(types, slot->m_filledWith->m_type) != types.end();
            }));
    }
    int rockets() {
        return count({Type::LINE_1_ROCKET_HORZ, Type::LINE_1_ROCKET_VERT, Type::LINE_1_ROCKET_EITHER});
    }
    int moves() { return levelManager().board()->turns().GetTurnsLeft(); }
    int chest() {
        const Chest* reached = events().getRewardChest(EventType::WIN_STREAK);
        return reached ? reached->requiredValue : 0;
    }
    void win() { game().levelMoments.won(PlayedLevel{}); }
};

TEST_F(WinStreakTest, WinsInARowFillTheChestAtTheStartOfTheNextLevel) {
    start();
    const int before = moves();
    for (const auto& [rocket, bomb, pearl, more] :
        {std::array{0, 0, 0, 0}, {1, 0, 0, 0}, {1, 1, 0, 0}, {1, 1, 0, 3}, {1, 1, 0, 3}}) {
        start();
        EXPECT_FALSE(shown("RewardWinStreak(Clone)"));
        EXPECT_EQ(rockets(), rocket);
        EXPECT_EQ(count({Type::DIAMOND_5}), bomb);
        EXPECT_EQ(count({Type::RECHARGEABLE}), pearl);
        EXPECT_EQ(moves(), before + more);
        EXPECT_EQ(textOf("Moves"), std::to_string(before + more));
        EXPECT_TRUE(LevelPlayer(driver).play(1));
        win();
    }
}

TEST_F(WinStreakTest, NobodyStandsBehindItsPileAfterALevelOfTheArena) {
    start();
    SceneObject& popup = *levelManager().openPopup(kindOf(CoreGameType::Legendary).won);
    const auto ugoIsThere = [&] {
        game().levelMoments.popupOpened(LevelPopup::won, popup);
        return popup.find("Hosts/Left")->activeSelf();
    };
    EXPECT_TRUE(ugoIsThere());
    win();
    EXPECT_FALSE(ugoIsThere());
}

TEST_F(WinStreakTest, TheChestIsHeardAsItOpens) {
    start();
    win();
    std::vector<bool> open;
    engine.sounds.OnPlay.connect([&](const SoundClip& clip, const SoundPlay&) {
        if (clip.key() == "sounds/star")
            open.push_back(driver.need("GameObjectChest01").find("Chest/Open")->active());
    });
    start();
    EXPECT_EQ(open, std::vector{true});
    engine.sounds.OnPlay.disconnectAll();
}

TEST_F(WinStreakTest, EndsWithALossWithTheEventAndInALevelThatIsCutOff) {
    EXPECT_EQ(chest(), 0);
    win();
    win();
    EXPECT_EQ(chest(), 2);
    game().levelMoments.lost(PlayedLevel{});
    EXPECT_EQ(chest(), 0);
    win();
    EXPECT_EQ(chest(), 1);
    game().levelMoments.lost(PlayedLevel{.type = CoreGameType::VesperCavern});
    EXPECT_EQ(chest(), 1);

    comeBack(6);
    EXPECT_EQ(chest(), 0);
    comeBack(7);
    EXPECT_EQ(chest(), 0) << "the next run begins with nothing";
    win();
    EXPECT_EQ(chest(), 1);
    start();
    LevelPlayer(driver).play(1);
    driver.wait(0.5);
    game().ReloadGame();
    driver.waitFor("the first screen", [this] { return shown("CanvasSplashScreen(Clone)"); });
    EXPECT_EQ(chest(), 0);
}

// A piece without a picture must not land where another one is flying to.
TEST_F(WinStreakTest, EverythingInAChestArrives) {
    for (const int value : {1, 2, 7}) {
        start();
        const Chest full{.requiredValue = value,
            .rewards = {{IMMIDIATE_BOOSTER_TWO_SMALL_BOMBS_COUNT, 1}, {IMMIDIATE_SINGLE_BOMB, 4},
                {IMMIDIATE_BOOSTER_CHIBI_WITH_ROCKET_COUNT, 1}, {IMMIDIATE_PICKAXE_COUNT, 5}}};
        ChestBoostersReward popup(levelManager(), full);
        int closed = 0;
        popup.OnResult.connect(popup, [&](const auto&) { ++closed; });
        popup.Show();
        driver.wait(value == 7 ? 0.1 : 3.4);
        EXPECT_EQ(closed, 1);
        EXPECT_EQ(count({Type::DIAMOND_5}), 3);
        EXPECT_EQ(count({Type::RECHARGEABLE}), 1);
    }
}

TEST(WinStreakReminders, TellOfTheNextRunAndOfItsLastHours) {
    constexpr int starts = 40, ends = 41, hour = 3600;
    GameStage before;
    before.game().whiteboard.RemoveData(keyOf(TUTORIAL_QUEST_GAINED_STARS));
    before.game().SaveWhiteboardData();
    GameStage stage({.wholeIsland = true, .story = true, .player = before.engine.writable});
    PlannedNotifications& device = PlannedNotifications::in(stage.engine.scene);
    stage.game().ReloadGame();  // so that the game uses this device
    stage.driver.waitFor("the first screen", [&] { return stage.shown("CanvasSplashScreen(Clone)"); });
    stage.driver.wait(0.1);
    stage.press("ButtonPlay");
    stage.set(QUEST_AREA, 3);
    stage.engine.clock.setZone(0);
    stage.game().clock.onServerUTCRecieved(eventBegins - 10 * hour * 1000);
    for (const int level : {20, 21}) {
        stage.set(CURRENT_LEVEL, level);
        stage.set(LIVES, level - 16);  // makes the game plan its reminders anew
        EXPECT_EQ(device.waiting.contains(starts) && device.waiting.contains(ends), level == 21);
    }
    EXPECT_NEAR(static_cast<double>(device.waiting[starts]), 10 * hour, 20);
}

}  // namespace
