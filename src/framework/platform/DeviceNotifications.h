#pragma once

#include <optional>
#include <string>

// What the device tells a player who is elsewhere: by itself at a set time, or because a server sent it a message.
class DeviceNotifications {
public:
    virtual ~DeviceNotifications() = default;
    [[nodiscard]] virtual bool available() const = 0;
    [[nodiscard]] virtual std::optional<int>
    launchedBy() const = 0;  // the one that this start of the game came from
    virtual void CancelAllLocalNotifications() = 0;

    // Messages of the server. The device asks the player once; asking again is harmless.
    virtual void RegisterRemoteNotificationService() = 0;
    virtual void RegisterPushData(const std::string& installId) = 0;
    virtual void Unregister(const std::string& installId) = 0;
};

// For devices that have none.
class NoNotifications : public DeviceNotifications {
public:
    [[nodiscard]] bool available() const override { return false; }
    [[nodiscard]] std::optional<int> launchedBy() const override { return std::nullopt; }
    void CancelAllLocalNotifications() override {}
    void RegisterRemoteNotificationService() override {}
    void RegisterPushData(const std::string&) override {}
    void Unregister(const std::string&) override {}
};
