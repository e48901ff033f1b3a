#include "challenges/ChallengeReminders.h"

#include "challenges/ChallengesManager.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"
#include "reminders/NotificationsManager.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"

namespace {

// The reminders' names for the pieces that tasks ask for.
constexpr std::pair<EPieceType, std::string_view> things[] = {{EPieceType::BALL_RED, "Red"},
    {EPieceType::BALL_BLUE, "Blue"}, {EPieceType::BALL_GREEN, "Green"}, {EPieceType::BALL_YELLOW, "Yellow"},
    {EPieceType::BALL_PURPLE, "Purple"}, {EPieceType::BALL_ORANGE, "Orange"}, {EPieceType::DIAMOND_5, "Bomb"},
    {EPieceType::LINE_1_ROCKET_HORZ, "Rocket"}, {EPieceType::LINE_1_ROCKET_VERT, "Rocket"},
    {EPieceType::RECHARGEABLE, "Rainbow Pearl"}};

std::string_view thingOf(const TaskPieces& pieces) {
    std::string_view thing;
    for (const auto& [piece, name] : things) {
        if (!pieces || !counts(pieces, piece)) continue;
        if (!thing.empty() && thing != name) return "";
        thing = name;
    }
    return thing;
}

// Replaces the placeholders in a reminder's text.
std::string fill(const std::string& text, const ChallengesManager::Challenge& task, int left) {
    const std::string number = std::to_string(left), thing = L::t(thingOf(task.pieceTypes));
    std::string filled = L::t(text);
    for (const auto& [place, value] : {std::pair("(_number_)", number), {"(_amount_)", number},
             {"(_ color_)", thing}, {"(_insert item_)", thing}})
        filled = replaceEach(filled, place, value);
    return filled;
}

}  // namespace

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
    for (Notification each : plan.data().Challenges) {
        if (!each.triggerIds || std::ranges::count(*each.triggerIds, task->id) == 0) continue;
        each.text = fill(each.text, *task, task->requiredAmount - tasks.getCurrentChallengeValue());
        ofThisTask.push_back(std::move(each));
    }
    plan.remind(ofThisTask, delay, NotificationsManager::Route::direct);
}
