#include "challenges/ChallengeReminders.h"

#include "challenges/ChallengesManager.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"
#include "reminders/NotificationsManager.h"

void ChallengeReminders::begin() {
    auto& manager = *m_game.feature<NotificationsManager>();
    manager.OnPlan.connect(this, &ChallengeReminders::plan);
    m_game.feature<ChallengesManager>()->OnChallengeStateChanged.connect(
        *this, [&manager](ChallengesManager::Challengestate) { manager.ResetLocalNotifications(); });
}

void ChallengeReminders::plan(NotificationsManager& plan) {
    constexpr int later = 6 * 3600;
    const auto& tasks = *m_game.feature<ChallengesManager>();
    const auto* task = tasks.getCurrentChallenge();
    if (!task || tasks.GetChallengestate() != ChallengesManager::Challengestate::InProgress) return;
    const int now = m_game.clock.getTotalSecondsNow();
    const int delay = m_game.whiteboard.valueOf(CHALLENGE_START_TIME) + later - now;
    if (delay < 1 || now + delay >= m_game.whiteboard.valueOf(CHALLENGE_TIMEOUT)) return;
    LocalNotificationsData::List ofThisTask;
    std::ranges::copy_if(
        plan.data().Challenges, std::back_inserter(ofThisTask), [&](const Notification& each) {
            return each.triggerIds && std::ranges::count(*each.triggerIds, task->id) > 0;
        });
    plan.remind(ofThisTask, delay, NotificationsManager::Route::direct);
}
