// Notifications that the device shows to a player who is away.

#include "GameStage.h"
#include "game/reminders/PlannedNotifications.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LevelIds.h"

#include "player/MonotonicTimer.h"
#include "reminders/NotificationsManager.h"
#include "widgets/LocalizationManager.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using enum WhiteboardPredefinedId;

// Checks which reminders are planned, withdrawn or replaced as the player's lives, language,
// permission and clock change. A NotificationsManager plans against a device that merely records,
// and the tests read that record by id and delay in seconds. The last test adds reminders of its
// own through OnPlan to see which of them win a place.
constexpr int day = 24 * 3600;

class NotificationsTest : public testing::Test, protected GameStage {
protected:
    // Has to stand before reminders: cleared is already 80 when the first test begins, so the
    // manager must find this device while it is being built.
    PlannedNotifications& device = PlannedNotifications::in(engine.scene);
    NotificationsManager reminders{game()};
};

TEST_F(NotificationsTest, WhatChangesIsPlannedAnewAndWhatIsUnwantedWithdrawn) {
    EXPECT_EQ(device.cleared, 80);
    game().whiteboard.SealName = "Bubbles";
    reminders.ResetLocalNotifications();
    EXPECT_THAT(
        device.waiting, ElementsAre(Pair(10, day), Pair(11, 2 * day), Pair(12, 3 * day), Pair(14, 7 * day)));
    EXPECT_EQ(device.lastTitle, "The island is waiting");
    LocalizationManager::instance->SetCurrentLanguage(static_cast<int>(SystemLanguage::German));
    // lastTitle changes only when something is scheduled, so the German title proves that the
    // change of language alone has planned anew.
    EXPECT_EQ(device.lastTitle, "Die Insel wartet");
    LocalizationManager::instance->SetCurrentLanguage(static_cast<int>(SystemLanguage::English));
    set(LIVES, 5);
    EXPECT_EQ(device.waiting.count(1) + device.waiting.count(2), 1u);
    // The map is sorted by id, so its first entry is the reminder for lives: 2400 seconds, twenty
    // minutes for each of two lives.
    EXPECT_EQ(device.waiting.begin()->second, 2 * 20 * 60);
    set(INFINITIVE_LIVES_TIMEOUT, game().clock.getTotalSecondsNow() + day);
    EXPECT_EQ(device.waiting.begin()->first, 10);
    set(NOTIFICATION_PERMISSION, 0);
    EXPECT_THAT(device.waiting, IsEmpty());
}

TEST_F(NotificationsTest, WhoeverIsHereIsNotTold) {
    set(LIVES, 6);
    const std::size_t planned = device.waiting.size();
    // Moves the clock 1189 of 1200 seconds ahead, which leaves 11. The reminder is still planned
    // with 10.9 seconds to go and is gone with 8.9.
    engine.clock.setBoot(engine.clock.bootMilliseconds() + (20 * 60 - 11) * 1000);
    driver.wait(0.1);
    EXPECT_EQ(device.waiting.size(), planned);
    driver.wait(2);
    EXPECT_EQ(device.waiting.size(), planned - 1);
}

// Of the reminders of one group in the same half of a day, only the most important one is planned. Reminders
// for a time more than two days ahead are all planned.
TEST_F(NotificationsTest, OneInHalfADay) {
    const auto notification = [](int id, int priority, const char* group) {
        return std::vector{
            Notification{.id = id, .priority = priority, .text = "t", .title = "t", .group_name = group}};
    };
    constexpr const char *regular = "Regular notifications", *events = "Event notifications";
    const auto a = notification(31, 2, regular), b = notification(32, 1, regular),
               c = notification(33, 1, regular), d = notification(34, 9, events),
               e = notification(35, 9, "nobody's"), f = notification(36, 9, "nobody's");
    reminders.OnPlan.connect([&](NotificationsManager& plan) {
        using enum NotificationsManager::Route;
        plan.remind(a, 43200, slot);
        plan.remind(b, 1, slot);
        plan.remind(c, 43200, slot);
        plan.remind(d, 43200, slot);
        plan.remind(e, 43200, slot);
        plan.remind(f, 172801, slot);
    });
    reminders.ResetLocalNotifications();
    std::vector<int> ours;
    for (const auto& [id, delay] : device.waiting)
        if (id > 30) ours.push_back(id);
    // The smaller priority number wins, so 32 beats 31, and 33 with the same number loses to it
    // too. 34 is in a group of its own. 35 has an unknown group and is dropped, but 36 lies one
    // second beyond two days and stays.
    EXPECT_THAT(ours, ElementsAre(32, 34, 36));
}

}  // namespace
