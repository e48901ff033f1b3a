#include "events/GameEventsManager.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "events/ChestBoostersReward.h"
#include "level/LevelManager.h"
#include "player/MonotonicTimer.h"
#include "quests/QuestsManager.h"
#include "reminders/NotificationsManager.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr int hour = 3600;

struct EventsChests {
    FileMap<EventType, std::vector<Chest>> Chests;
    static constexpr auto record() { return fields(field(&EventsChests::Chests, "Chests")); }
};

struct GameEventsBallanceData {
    FileMap<EventType, int> EventsFromLevel;
    static constexpr auto record() {
        return fields(field(&GameEventsBallanceData::EventsFromLevel, "EventsFromLevel"));
    }
};

template <class Model>
Model read(AssetManager& assets, std::string_view name) {
    return balanceFrom<Model>(assets.GetDynamicTextAsset(fmt::format("Assets/Bundles/{}.json", name)))
        .value_or(Model());
}

}  // namespace

GameEventsManager::GameEventsManager(Heart& game)
    : m_game(game),
      m_schedule(game.assetManager.GetDynamicTextAsset("Assets/Bundles/GameEventsSchedule.json")),
      m_fromLevel(read<GameEventsBallanceData>(game.assetManager, "GameEventsBallanceData")
                      .EventsFromLevel[EventType::WIN_STREAK]),
      m_chests(read<EventsChests>(game.assetManager, "GameEvents").Chests[EventType::WIN_STREAK]) {
    if (game.unfinishedLevel() == CoreGameType::Regular) endStreak();
    game.moments.levelWon.connect(*this, [this](const PlayedLevel& level) {
        if (level.type == CoreGameType::VesperCavern) return;
        checkWinStreak();
        m_game.whiteboard.GetData(STREAK_WIN_PROGRESS_COUNTER)->add(1);
    });
    game.moments.levelLost.connect(*this, [this](const PlayedLevel& level) {
        if (level.type != CoreGameType::VesperCavern) endStreak();
    });
    game.moments.beforeBoosters.connect(*this, [this](const HeldMoment::GoOn& goOn) { openChest(goOn); });
    game.moments.levelCleared.connect(*this, [this] { m_chestBoostersReward.close(); });
    game.moments.islandShown.connect(*this, [this](int times) {
        auto* reminders = times == 1 ? m_game.feature<NotificationsManager>() : nullptr;
        if (reminders) reminders->OnPlan.connect(this, &GameEventsManager::planReminders);
    });
}

int GameEventsManager::localNow() const {
    return static_cast<int>(m_game.engine.clock.toLocal(m_game.clock.GetCurrentDateTime()) / 1000);
}

void GameEventsManager::endStreak() {
    m_game.whiteboard.GetData(STREAK_WIN_PROGRESS_COUNTER)->SetValue(0);
    m_game.SaveWhiteboardData();
}

// True while it runs. A new run begins with nothing won, and not in its last hour.
bool GameEventsManager::checkWinStreak() {
    if (m_game.whiteboard.valueOf(CURRENT_LEVEL) < m_fromLevel) return false;
    const int now = localNow();
    const std::optional<EventSchedule::Running> run = m_schedule.running(EventType::WIN_STREAK, now);
    if (!run) return false;
    const WhiteboardEntry began = m_game.whiteboard.GetData(LAST_WIN_STREK_EVENT_START);
    if (began->Value() == run->begins) return true;
    if (now >= run->ends - hour) return false;
    began->SetValue(run->begins);
    endStreak();
    return true;
}

const Chest* GameEventsManager::getRewardChest(EventType type) {
    if (type != EventType::WIN_STREAK || !checkWinStreak()) return nullptr;
    const int won = m_game.whiteboard.valueOf(STREAK_WIN_PROGRESS_COUNTER);
    const Chest* best = nullptr;
    for (const Chest& chest : m_chests)
        if (chest.requiredValue <= won && (!best || chest.requiredValue > best->requiredValue)) best = &chest;
    return best;
}

void GameEventsManager::openChest(const HeldMoment::GoOn& goOn) {
    using Action = ChestBoostersRewardResultEventArg::Action;
    const Chest* chest = getRewardChest(EventType::WIN_STREAK);
    auto* popup = chest ? m_chestBoostersReward.make<ChestBoostersReward>(
                              {{Action::Close, goOn}}, *m_game.feature<LevelManager>(), *chest)
                        : nullptr;
    if (!popup) return goOn();
    popup->Show();
}

// The device tells when a run begins, and some hours before it ends.
void GameEventsManager::planReminders(NotificationsManager& plan) {
    constexpr int REQUEST_QUEST = 210010, fromLevel = 21, before = 6 * hour;
    const auto* quests = m_game.feature<QuestsManager>();
    if (m_game.whiteboard.valueOf(CURRENT_LEVEL) < fromLevel || !quests ||
        !quests->IsQuestFinished(REQUEST_QUEST))
        return;
    const int now = localNow();
    const auto next = m_schedule.next(EventType::WIN_STREAK, now),
               run = m_schedule.running(EventType::WIN_STREAK, now);
    if (next)
        plan.remind(plan.data().WinStreakEventStart, next->begins - now, NotificationsManager::Route::slot);
    for (const auto& each : {next, run})
        if (each)
            plan.remind(plan.data().WinStreakEventAboutToEnd, each->ends - before - now,
                NotificationsManager::Route::slot);
}
