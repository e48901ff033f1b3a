#pragma once

#include "net/ServerConnect.h"
#include "net/protocol/ReportRecords.h"

class DeviceNotifications;
class Installation;
class Whiteboard;

// Registers this device and its player with the server that sends push messages, for as long as the
// player wants to hear from us.
class PushConnect : public Tracked {
public:
    struct Player {
        Whiteboard& whiteboard;
        const Installation& installation;
        Protocol::PlatformId platform;
        std::string gameVersion;
        std::function<int()> language;  // its number
    };
    PushConnect(std::unique_ptr<Quorb::ServerConnect> server, DeviceNotifications& device, Player player);

    void RegisterPushData();  // does nothing before the device has its token, or against the player's will
    void Unregister();

private:
    template <class Request>
    void send(
        Quorb::Operation<Request, Protocol::ReplyBase>& operation, Request request, const char* failure);

    std::unique_ptr<Quorb::ServerConnect> m_server;
    Player m_player;
    std::string m_deviceTokenForPushNotification;
    Quorb::Operation<Protocol::Register, Protocol::ReplyBase> m_register;
    Quorb::Operation<Protocol::Unregister, Protocol::ReplyBase> m_unregister;
};
