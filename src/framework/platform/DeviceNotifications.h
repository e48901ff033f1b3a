#pragma once

#include "base/Event.h"
#include "content/LocalNotificationsData.h"

#include <cstdint>
#include <optional>
#include <string>

struct LocalNotification {
    int id = 0;              // a later one with the same id replaces it
    std::int64_t delay = 0;  // seconds from now
    std::string title, message;
    Notification::Background colour = {};
};

// The notifications that a device shows while the player is elsewhere: some at a set time, others
// because a server sent a message.
class DeviceNotifications : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;
    // The notification by which the player has started the game.
    [[nodiscard]] virtual std::optional<int> launchedBy() const = 0;

    // Shows the notification at its time, also when the game no longer runs.
    virtual void schedule(const LocalNotification& notification) = 0;
    virtual void cancel(int id) = 0;        // takes back a notification that still waits
    virtual void clear(int highestId) = 0;  // removes all that are shown or wait, up to this id

    // Asks for push messages from the server. The device asks the player for consent once; calling this again
    // is harmless. The token by which the server reaches the device comes at any later time, on the
    // main thread.
    virtual void RegisterRemoteNotificationService() = 0;
    Event<const std::string&> OnTokenReceived;
};

// For devices without notifications.
class NoNotifications : public DeviceNotifications {
public:
    [[nodiscard]] bool available() const override { return false; }
    [[nodiscard]] std::optional<int> launchedBy() const override { return std::nullopt; }
    void schedule(const LocalNotification&) override {}
    void cancel(int) override {}
    void clear(int) override {}
    void RegisterRemoteNotificationService() override {}
};
