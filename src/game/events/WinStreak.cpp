#include "events/WinStreak.h"

#include "IslandMoments.h"
#include "LevelMoments.h"
#include "events/ChestBoostersReward.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "quests/QuestsManager.h"
#include "reminders/NotificationsManager.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr int hour = 3600;

}  // namespace

WinStreak::WinStreak(Heart& game) : m_game(game) {
    if (game.unfinishedLevel() == CoreGameType::Regular) end();
    game.levelMoments.won.connect(*this, [this](const PlayedLevel& level) {
        if (level.type == CoreGameType::VesperCavern) return;
        isOn();  // a new run begins with this level
        m_game.whiteboard.GetData(STREAK_WIN_PROGRESS_COUNTER)->add(1);
    });
    game.levelMoments.lost.connect(*this, [this](const PlayedLevel& level) {
        if (level.type != CoreGameType::VesperCavern) end();
    });
    game.levelMoments.beforeBoosters.connect(
        *this, [this](const HeldMoment::GoOn& goOn) { openChest(goOn); });
    game.levelMoments.cleared.connect(*this, [this] { m_chestBoostersReward.close(); });
    game.islandMoments.shown.connect(*this, [this](int times) {
        auto* reminders = times == 1 ? m_game.feature<NotificationsManager>() : nullptr;
        if (reminders) reminders->OnPlan.connect(this, &WinStreak::planReminders);
    });
}

void WinStreak::begin() { m_events = m_game.feature<GameEventsManager>(); }

void WinStreak::end() {
    m_game.whiteboard.GetData(STREAK_WIN_PROGRESS_COUNTER)->SetValue(0);
    m_game.SaveWhiteboardData();
}

// A new run begins with nothing won, and not in its last hour.
bool WinStreak::isOn() {
    const std::optional<EventSchedule::Running> run = m_events->running(EventType::WIN_STREAK);
    if (!run) return false;
    const WhiteboardEntry began = m_game.whiteboard.GetData(LAST_WIN_STREK_EVENT_START);
    if (began->Value() == run->begins) return true;
    if (m_events->localNow() >= run->ends - hour) return false;
    began->SetValue(run->begins);
    end();
    return true;
}

const Chest* WinStreak::reached() {
    if (!isOn()) return nullptr;
    return m_events->getRewardChest(
        EventType::WIN_STREAK, m_game.whiteboard.valueOf(STREAK_WIN_PROGRESS_COUNTER));
}

void WinStreak::openChest(const HeldMoment::GoOn& goOn) {
    using Action = ChestBoostersRewardResultEventArg::Action;
    const Chest* chest = reached();
    auto* popup = chest ? m_chestBoostersReward.make<ChestBoostersReward>(
                              {{Action::Close, goOn}}, *m_game.feature<LevelManager>(), *chest)
                        : nullptr;
    if (!popup) return goOn();
    popup->Show();
}

// The device tells when a run begins, and some hours before it ends.
void WinStreak::planReminders(NotificationsManager& plan) {
    constexpr int REQUEST_QUEST = 210010, fromLevel = 21, before = 6 * hour;
    const auto* quests = m_game.feature<QuestsManager>();
    if (m_game.whiteboard.valueOf(CURRENT_LEVEL) < fromLevel || !quests ||
        !quests->IsQuestFinished(REQUEST_QUEST))
        return;
    const int now = m_events->localNow();
    const auto next = m_events->next(EventType::WIN_STREAK), run = m_events->running(EventType::WIN_STREAK);
    if (next)
        plan.remind(plan.data().WinStreakEventStart, next->begins - now, NotificationsManager::Route::slot);
    for (const auto& each : {next, run})
        if (each)
            plan.remind(plan.data().WinStreakEventAboutToEnd, each->ends - before - now,
                NotificationsManager::Route::slot);
}
