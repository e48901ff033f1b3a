// Components of templates that show the player's state by themselves.

#include "TemporaryFolder.h"
#include "engine/ui/Screen.h"
#include "framework/RecordedReports.h"
#include "player/ids/ChallengeIds.h"

#include "player/PlayerState.h"
#include "popups/PopupComponents.h"
#include "ui/Components.h"
#include "ui/Text.h"
#include "widgets/WhiteboardBindings.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

// The components under test find the player's state through the scene's shared PlayerState, so the
// constructor puts the board and the timer in there before a test adds its first object. The
// members are built in the order they are declared: the folder and the reports must stay above the
// board, which takes both.
class BindingsTest : public testing::Test, protected Screen {
protected:
    BindingsTest() {
        addUiComponents(types);
        addPopupComponents(types);
        addStateComponents(types);
        timer.Init(folder.path(), reports);
        player.whiteboard = board;
        player.clock = timer;
    }
    // The argument is one or more JSON members without outer braces, because it is pasted in
    // behind the Text that the component writes to.
    SceneObject& add(std::string_view component) {
        return show(R"({ "Text": {}, )" + std::string(component) + "}");
    }
    static const std::string& text(const SceneObject& object) { return object.get<Text>()->text(); }
    // Turns a delay in seconds into a moment on the same clock that the components read.
    [[nodiscard]] int in(int seconds) const { return timer.getTotalSecondsNow() + seconds; }

    TemporaryFolder folder;
    RecordedReports reports;
    Whiteboard board{folder.path(), reports};
    MonotonicTimer& timer = scene.create("Loader").add<MonotonicTimer>();
    PlayerState& player = scene.shared<PlayerState>();
};

TEST_F(BindingsTest, AFlagShowsItsObjectOrHidesIt) {
    const SceneObject& shown = add(R"("WhiteboardObjectActivator": { "WhiteboardId": "FLAG" })");
    const SceneObject& hidden =
        add(R"("WhiteboardObjectActivator": { "WhiteboardId": "FLAG", "Inverse": true })");
    // Every number but 0 counts as set, the negative -3 too. No frame runs between the change and
    // the checks, so both objects must follow the board at once.
    for (const int flag : {0, 1, 0, -3}) {
        board.SetKeyValue("FLAG", flag);
        EXPECT_EQ(shown.activeSelf(), flag != 0);
        EXPECT_EQ(hidden.activeSelf(), flag == 0);
    }
}

TEST_F(BindingsTest, CoinsAreWrittenInGroups) {
    const SceneObject& coins = add(R"("WhiteboardTextValue": { "WhiteboardId": "COINS" })");
    const SceneObject& stars = add(R"("WhiteboardTextValue": { "WhiteboardId": "STARS" })");
    frame();
    EXPECT_EQ(text(coins), "0");
    // Groups of three begin with the fifth digit: 1234 stays whole while 99999 becomes "99 999". A
    // minus sign doesn't change this.
    for (const auto& [value, written] : std::map<int, std::string>{{1234, "1234"}, {99999, "99 999"},
             {-12345, "-12 345"}, {1234567, "1 234 567"}, {1234567890, "1 234 567 890"}}) {
        board.GetData(COINS)->SetValue(value);
        EXPECT_EQ(text(coins), written);
    }
    // The grouping belongs to COINS and not to the component, so the same number of stars is
    // written without gaps.
    board.GetData(STARS)->SetValue(12345);
    EXPECT_EQ(text(stars), "12345");
}

TEST_F(BindingsTest, CountsUpAndALowerValueEndsTheCount) {
    board.SetKeyValue("POINTS", 100);
    const SceneObject& points =
        add(R"("WhiteboardTimedTextValue": { "WhiteboardId": "POINTS", "timeChange": 2 })");
    frame(0);
    EXPECT_EQ(text(points), "100");
    board.SetKeyValue("POINTS", 200);
    // The change of 100 is spread over the 2 seconds of timeChange, so one second shows 150 and
    // the next 200. The third frame proves that the count stops there.
    for (const char* seen : {"150", "200", "200"}) {
        frame(1);
        EXPECT_EQ(text(points), seen);
    }
    board.SetKeyValue("POINTS", 300);
    frame(1);
    // This comes in the middle of the count from 200 to 300. The lower value shows without a
    // frame, and the frame after it must not take up the old count again.
    board.SetKeyValue("POINTS", 50);
    EXPECT_EQ(text(points), "50");
    frame(1);
    EXPECT_EQ(text(points), "50");
}

TEST_F(BindingsTest, WhatAnotherCounterHasShownMeanwhileIsNotCountedAgain) {
    constexpr std::string_view counter =
        R"("WhiteboardTimedTextValue": { "WhiteboardId": "COINS", "timeChange": 2 })";
    board.GetData(COINS)->SetValue(100);
    board.SetKeyValue("COINS_REWARD", 100);
    SceneObject& island = add(counter);
    frame(0);
    island.setActive(false);
    // The island's counter is inactive while the coins rise, so it comes back with the 100 it
    // showed last and counts the other 100 in 2 seconds.
    board.GetData(COINS)->SetValue(200);
    island.setActive(true);
    EXPECT_EQ(text(island), "100") << "nobody has seen them yet";
    frame(1);
    EXPECT_EQ(text(island), "150");
    frame(1);
    island.setActive(false);

    SceneObject& win = add(
        R"("WhiteboardTimedTextValue": { "WhiteboardId": "COINS_REWARD", "StandsFor": "COINS", "timeChange": 2 })");
    frame(0);
    board.GetData(COINS)->SetValue(300);
    // The second counter reads COINS_REWARD but stands for COINS. Once it has counted to 300,
    // those coins have been seen, so the island shows 300 at once and doesn't count from 200.
    board.SetKeyValue("COINS_REWARD", 300);
    frame(2);
    EXPECT_EQ(text(win), "300");
    win.destroy();
    island.setActive(true);
    EXPECT_EQ(text(island), "300");
}

TEST_F(BindingsTest, ATimerEndsOnce) {
    const auto timerTo = [&](int time) -> SceneObject& {
        // The time has to be on the board before the component is added, as the text is checked
        // without a frame in between.
        board.GetData(CHALLENGE_TIMEOUT)->SetValue(time);
        return add(R"("WhiteboardStandardTimer": {})");
    };
    // Only the two largest units are written: 26 hours and 5 minutes become "1d:2h" and the
    // minutes are dropped.
    EXPECT_EQ(text(timerTo(in(26 * 3600 + 300))), "1d:2h");
    EXPECT_EQ(text(timerTo(in(3 * 3600 + 60))), "3h:1m");
    SceneObject& object = timerTo(in(90));
    EXPECT_EQ(text(object), "1m:30s");
    int ends = 0;
    object.get<WhiteboardStandardTimer>()->OnFinish.connect([&] { ++ends; });
    frame(90);
    EXPECT_EQ(text(object), "0m:0s");
    // Zero is already on display after exactly 90 seconds, but the end is reported only when time
    // goes on. The two frames that follow must raise it once, not twice.
    EXPECT_EQ(ends, 0);
    frame(1);
    frame(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(BindingsTest, LivesShowTheirCountdownAndTheIslandHearsOfInfiniteOnes) {
    const SceneObject& lives = add(R"("LivesTime": {})");
    frame();  // there is no LivesGenerator yet
    EXPECT_EQ(text(lives), "");
    const auto generator = std::make_unique<LivesGenerator>(
        board, timer, [] {}, 7, true);
    player.livesGenerator = *generator;
    const SceneObject& either = show(R"({
        "InfiniteLifeComponent": { "m_lives": "Heart", "m_infiniteLives": "Endless" },
        "children": [ { "name": "Heart" }, { "name": "Endless" } ] })");
    generator->refillLives();
    frame();
    EXPECT_EQ(text(lives), "FULL");
    generator->onGameOver(true);
    frame(0);
    EXPECT_EQ(text(lives), "20:00");
    // The board holds infinite lives in minutes: 65 shows as "01:05:00" and takes the place of the
    // countdown to the next life. They run out after 65 * 60 seconds.
    board.GetData(INFINITIVE_LIVES)->SetValue(65);
    frame(0);
    EXPECT_EQ(text(lives), "01:05:00");
    EXPECT_TRUE(either.find("Endless")->activeSelf());
    EXPECT_FALSE(either.find("Heart")->activeSelf());
    frame(65 * 60);
    EXPECT_TRUE(either.find("Heart")->activeSelf());
}

// The server's time may come before the display has first looked at the lives.
TEST_F(BindingsTest, InfiniteLivesThatAreOverAtTheFirstLookAreNotShown) {
    const auto generator = std::make_unique<LivesGenerator>(
        board, timer, [] {}, 7, true);
    player.livesGenerator = *generator;
    board.GetData(INFINITIVE_LIVES)->SetValue(65);
    const SceneObject& either = show(R"({
        "InfiniteLifeComponent": { "m_lives": "Heart", "m_infiniteLives": "Endless" },
        "children": [ { "name": "Heart" }, { "name": "Endless" } ] })");
    ASSERT_TRUE(either.find("Endless")->activeSelf());
    // The 65 minutes run out within these 66, before any LivesTime is in the scene. One frame
    // after it is added, the heart must be back.
    frame(66 * 60);
    add(R"("LivesTime": {})");
    frame(0);
    EXPECT_TRUE(either.find("Heart")->activeSelf());
}

TEST_F(BindingsTest, ALanternThatWouldComeTooLateIsNotPromised) {
    LanternsGenerator lanterns(
        board, timer, [] {}, 5, true);
    player.lanternsGenerator = lanterns;
    board.GetData(LANTERNS)->SetValue(5);
    lanterns.OnGameOver(true);
    const SceneObject& time = add(R"("LanternsTime": {})");
    frame(0);
    EXPECT_EQ(text(time), "30:00");
    // The next lantern is 30 minutes, or 1800 seconds, away. With only 300 left in the cavern it
    // could not arrive in time, so the display drops to zero.
    player.cavernTimeLeft = [] { return 300; };
    frame(0);
    EXPECT_EQ(text(time), "00:00");
}

}  // namespace
