// Texts about events in popups.

#include "GameStage.h"

#include "content/AssetManager.h"
#include "events/GameEventsManager.h"
#include "net/protocol/SessionRecords.h"
#include "player/MonotonicTimer.h"
#include "player/ids/StoryIds.h"

#include <gtest/gtest.h>

namespace {

constexpr int hour = 3600;

TEST(GameEventDurationTest, CountsDaysAsTheLanguageDoes) {
    struct Case {
        SystemLanguage language;
        int hours;
        const char* text;
    };
    for (const auto& [language, hours, text] : {
             Case{SystemLanguage::English, 48, "2 days"},
             Case{SystemLanguage::English, 24, "1 day"},
             Case{SystemLanguage::English, 73, "3d:1h"},
             Case{SystemLanguage::German, 48, "2 Tage"},
             Case{SystemLanguage::Russian, 24, "1 день"},
             Case{SystemLanguage::Russian, 48, "2 дня"},
             Case{SystemLanguage::Russian, 120, "5 дней"},
         }) {
        GameStage stage({.language = language});
        stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, 100);
        stage.set(WhiteboardPredefinedId::LAST_COMPLETED_QUEST_ID, 820050);
        const int now = stage.game().clock.getTotalSecondsNow();
        Protocol::ReplyLeaderboardsSchedule calendar;
        calendar.clubs1.emplace().push_back({1, now - hour, now + (hours - 1) * hour});
        stage.game().clock.onServerUTCRecieved(now * 1000LL);
        stage.game().feature<GameEventsManager>()->OnScheduleDataRecieved(calendar);
        ASSERT_TRUE(stage.game().assetManager.OpenPopup("Assets/Bundles/popup/FlowerEvent/FlowerGuide"));
        stage.driver.wait(0.1);
        EXPECT_EQ(stage.textOf("FlowerGuide(Clone)/Panel/Length/Time"), text);
    }
}

}  // namespace
