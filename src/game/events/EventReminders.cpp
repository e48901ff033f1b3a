#include "events/EventReminders.h"

#include "events/GameEventsManager.h"
#include "quests/QuestsManager.h"
#include "reminders/NotificationsManager.h"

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
    for (const EventRow& row : eventRows()) {
        const EventRow::Reminder& each = row.reminder;
        if (!each.begins || !each.ends) continue;
        const bool done = each.afterQuest == 0 || (quests && quests->IsQuestFinished(each.afterQuest));
        const GameEvent& event = events.getGameEvent(row.type);
        if (level < each.fromLevel || !done || !events.getSpecialPermssionToStartNewEvent(row.type)) continue;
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
