#include "reminders/NotificationsManager.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "platform/DeviceServices.h"
#include "player/LivesGenerator.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LevelIds.h"
#include "player/ids/ShopIds.h"
#include "widgets/LocalizationManager.h"

using enum WhiteboardPredefinedId;

NotificationsManager::NotificationsManager(Heart& game)
    : m_game(game), m_random(static_cast<unsigned>(game.clock.getTotalSecondsNow())) {
    if (!device().available()) return;
    m_data = balanceFrom<LocalNotificationsData>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/LocalNotifications.json"))
                 .value_or(LocalNotificationsData());
    device().clear(m_data.MaxNotificationID);  // also removes notifications of an earlier run
    for (const WhiteboardPredefinedId changed : {LIVES, INFINITIVE_LIVES_TIMEOUT, DAILY_BONUS_NEXT_TIME,
             CHALLENGE_START_TIME, NOTIFICATION_PERMISSION})
        game.whiteboard.GetData(changed)->OnValueChange.connect(
            *this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { ResetLocalNotifications(); });
    LocalizationManager::instance->OnLanguageChanged.connect(
        this, &NotificationsManager::ResetLocalNotifications);
    game.islandMoments.shown.connect(*this, [this](int) { ResetLocalNotifications(); });
}

DeviceNotifications& NotificationsManager::device() const {
    return *m_game.engine.scene.shared<DeviceServices>().notifications;
}

void NotificationsManager::ResetLocalNotifications() {
    CancelAllLocalNotifications();
    scheduleLocalNotifications();
}

void NotificationsManager::CancelAllLocalNotifications() {
    for (const Scheduled& each : std::exchange(m_scheduled, {})) {
        device().cancel(each.id);
        m_game.clock.RemoveCallback(each.withdraws);
    }
}

void NotificationsManager::scheduleLocalNotifications() {
    if (m_game.whiteboard.valueOf(NOTIFICATION_PERMISSION) <= 0) return;
    auto& lives = *m_game.feature<LivesGenerator>();
    const int full = lives.getFullRefillRemainingTimeSec();
    if (full > 0 && full >= lives.getInfinitLivesRemainingTimeSec())
        remind(m_data.livesFullNotification, full, Route::direct);
    remind(m_data.lanternsFullNotification,
        m_game.feature<LanternsGenerator>()->getFullRefillRemainingTimeSec(), Route::direct);
    for (const auto& [days, notifications] : m_data.stopPlayNotifications)
        remind(notifications, std::int64_t{days} * 2 * halfDay, Route::slot);
    const std::int64_t spin = m_game.whiteboard.valueOf(DAILY_BONUS_NEXT_TIME);
    if (const std::int64_t now = m_game.clock.getTotalSecondsNow(); now < spin)
        remind(m_data.DailySpinAvailable, spin - now + 3600, Route::slot);
    OnPlan(*this);
    sendCollectionNotification();
}

void NotificationsManager::remind(const std::vector<Notification>& anyOf, std::int64_t delay, Route route) {
    if (delay <= 0) return;
    const auto unfit =
        static_cast<int>(m_game.whiteboard.SealName.empty() ? SealExistence::Exist : SealExistence::Missing);
    std::vector<const Notification*> fitting;
    for (const Notification& each : anyOf)
        if (each.sealExistence != unfit) fitting.push_back(&each);
    if (fitting.empty()) return;
    const NotificationSet chosen{fitting[m_random() % fitting.size()], delay};
    if (route == Route::direct)
        sendNotification(chosen);
    else
        addToCollection(chosen);
}

void NotificationsManager::addToCollection(const NotificationSet& candidate) {
    const auto slot = static_cast<std::size_t>((candidate.delay - 1) / halfDay);
    if (slot >= m_slots[0].size()) return m_beyond.push_back(candidate);
    const auto* group =
        std::ranges::find(notificationGroups, std::string_view(candidate.notification->group_name));
    if (group == std::end(notificationGroups)) return;
    NotificationSet& holder = m_slots[static_cast<std::size_t>(group - notificationGroups)][slot];
    if (!holder.notification || candidate.notification->priority < holder.notification->priority)
        holder = candidate;
}

void NotificationsManager::sendCollectionNotification() {
    for (const NotificationSet& each : std::exchange(m_beyond, {})) sendNotification(each);
    for (const auto& group : std::exchange(m_slots, {}))
        for (const NotificationSet& each : group)
            if (each.notification) sendNotification(each);
}

void NotificationsManager::sendNotification(const NotificationSet& planned) {
    constexpr std::int64_t withdrawnBefore = 10;
    const Notification& notification = *planned.notification;
    device().schedule({notification.id, planned.delay, L::t(notification.title), L::t(notification.text),
        notification.bgColor});
    const std::int64_t when = m_game.clock.GetCurrentDateTime() + (planned.delay - withdrawnBefore) * 1000;
    m_scheduled.push_back({notification.id,
        m_game.clock.AddCallback(*this, when, [this, id = notification.id] { device().cancel(id); })});
}
