#include "events/EventReminders.h"

#include "events/GameEventsManager.h"
#include "quests/QuestsManager.h"
#include "reminders/NotificationsManager.h"

namespace {

constexpr int anyQuest = 0, REQUEST_QUEST = 210010;

struct Reminder {
    EventType event;
    LocalNotificationsData::List LocalNotificationsData::*begins, LocalNotificationsData::*ends;
    int fromLevel = 21, afterQuest = REQUEST_QUEST;
};
using enum EventType;
using Data = LocalNotificationsData;
constexpr Reminder reminders[] = {
    {WIN_STREAK, &Data::WinStreakEventStart, &Data::WinStreakEventAboutToEnd},
    {INFINITE_LIVES, &Data::InfiniteLifeEventStart, &Data::InfiniteLifeEventAboutToEnd},
    {INFINITE_LIVES_20_MARKS, &Data::Marks20InfiniteLifeEventStart,
        &Data::Marks20InfiniteLifeEventAboutToEnd},
    {VESPER_CAVERN, &Data::VesperCavernEventStart, &Data::VesperCavernEventAbountToEnd},
    {VESPER_SEA, &Data::VesperSeaEventStart, &Data::VesperSeaEventAbountToEnd},
    {SEASHELL, &Data::SeashellEventStart, &Data::SeashellEventAbountToEnd},
    {BOOSTER, &Data::BoosterLeagueEventStart, &Data::BoosterLeagueEventEnd, 24},
    {RAINBOW, &Data::RainbowLeagueEventStart, &Data::RainbowLeagueEventEnd, 24},
    {CLUB_EVENT, &Data::ClubChestEventStart, &Data::ClubChestEventEnd, 50, anyQuest},
};

}  // namespace

void EventReminders::begin() {
    auto& manager = *m_game.feature<NotificationsManager>();
    manager.OnPlan.connect(this, &EventReminders::plan);
    m_game.feature<GameEventsManager>()->OnStartTimeChanged.connect(
        *this, [&manager](const GameEvent& event) {
            if (event.IsLocalTimeEvent()) manager.ResetLocalNotifications();
        });
}

void EventReminders::plan(NotificationsManager& plan) {
    constexpr int before = 6 * 3600;
    const auto& events = *m_game.feature<GameEventsManager>();
    const auto* quests = m_game.feature<QuestsManager>();
    const int level = m_game.whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    for (const Reminder& each : reminders) {
        const bool done = each.afterQuest == anyQuest || (quests && quests->IsQuestFinished(each.afterQuest));
        const GameEvent& event = events.getGameEvent(each.event);
        if (level < each.fromLevel || !done || !events.getSpecialPermssionToStartNewEvent(each.event))
            continue;
        const auto remind = [&](const LocalNotificationsData::List& what, int delay) {
            plan.remind(what, delay, NotificationsManager::Route::slot);
        };
        const auto &begins = plan.data().*each.begins, &ends = plan.data().*each.ends;
        if (const int wait = event.secondsToStart(); wait > 0) {
            remind(begins, wait);
            remind(ends, wait + event.getNextEventTimeData()->durationSec - before);
        }
        if (event.isActive()) remind(ends, event.secondsToFinish() - before);
    }
}
