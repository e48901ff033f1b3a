#pragma once

#include "base/Event.h"

#include <optional>
#include <string>

// What the device tells a player who is elsewhere: by itself at a set time, or because a server sent it a message.
class DeviceNotifications : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;
    [[nodiscard]] virtual std::optional<int>
    launchedBy() const = 0;  // the one that this start of the game came from
    virtual void CancelAllLocalNotifications() = 0;

    // Messages of the server. The device asks the player once; asking again is harmless. Its token, by which the server
    // reaches it, comes when it likes, on the main thread.
    virtual void RegisterRemoteNotificationService() = 0;
    Event<const std::string&> OnTokenReceived;
};

// For devices that have none.
class NoNotifications : public DeviceNotifications {
public:
    [[nodiscard]] bool available() const override { return false; }
    [[nodiscard]] std::optional<int> launchedBy() const override { return std::nullopt; }
    void CancelAllLocalNotifications() override {}
    void RegisterRemoteNotificationService() override {}
};
