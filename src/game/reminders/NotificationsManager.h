#pragma once

#include "Feature.h"
#include "content/LocalNotificationsData.h"
#include "content/NotificationGroups.h"

#include <array>
#include <random>

class DeviceNotifications;

// Plans the notifications for a player who is away, and plans anew whenever something about them
// changes. While the game runs, each is withdrawn shortly before its time.
//
// Features join with what they have to remind of:
//
//     reminders.OnPlan.connect(*this, [this](NotificationsManager& plan) {
//         plan.remind(
//             plan.data().SpecialOffer, secondsLeft() - 6 * 3600, NotificationsManager::Route::direct);
//     });
class NotificationsManager : public Feature {
public:
    explicit NotificationsManager(Heart& game);

    void ResetLocalNotifications();
    void CancelAllLocalNotifications();

    // How a notification is sent. slot: at most one notification of its group is sent in half a day. direct:
    // it is always sent.
    enum class Route { slot, direct };
    Event<NotificationsManager&> OnPlan;
    [[nodiscard]] const LocalNotificationsData& data() const { return m_data; }
    void remind(const std::vector<Notification>& anyOf, std::int64_t delay, Route route);

private:
    static constexpr std::int64_t halfDay = 43200;
    struct NotificationSet {
        const Notification* notification = nullptr;
        std::int64_t delay = 0;
    };

    void scheduleLocalNotifications();
    void addToCollection(const NotificationSet& candidate);
    void sendCollectionNotification();
    void sendNotification(const NotificationSet& planned);
    [[nodiscard]] DeviceNotifications& device() const;

    Heart& m_game;
    LocalNotificationsData m_data;
    std::minstd_rand m_random;
    std::array<std::array<NotificationSet, 4>, std::size(notificationGroups)> m_slots;
    std::vector<NotificationSet> m_beyond;  // notifications for a time after the next two days
    struct Scheduled {
        int id, withdraws;
    };
    std::vector<Scheduled> m_scheduled;
};
