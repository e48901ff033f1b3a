#include "net/PushConnect.h"

#include "base/Log.h"
#include "platform/DeviceNotifications.h"
#include "player/Installation.h"
#include "player/Whiteboard.h"
#include "player/ids/DeviceIds.h"

using enum WhiteboardPredefinedId;

PushConnect::PushConnect(
    std::unique_ptr<Quorb::ServerConnect> server, DeviceNotifications& device, Player player)
    : m_server(std::move(server)), m_player(std::move(player)) {
    device.OnTokenReceived.connect(*this, [this](const std::string& token) {
        logInfo("A device token was received.");
        m_deviceTokenForPushNotification = token;
        RegisterPushData();
    });
    m_player.whiteboard.GetData(NOTIFICATION_PERMISSION)
        ->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs& change) {
            if (change.newValue > 0)
                RegisterPushData();
            else
                Unregister();
        });
}

void PushConnect::RegisterPushData() {
    const Whiteboard& whiteboard = m_player.whiteboard;
    if (m_deviceTokenForPushNotification.empty() || whiteboard.valueOf(NOTIFICATION_PERMISSION) == 0) return;
    Protocol::Register request;
    request.token = m_deviceTokenForPushNotification;
    request.platform = m_player.platform;
    request.language = m_player.language();
    request.playerName = whiteboard.PlayerName;
    request.level = whiteboard.valueOf(CURRENT_LEVEL);
    request.registrationDate = whiteboard.valueOf(REG);
    request.lastArea = whiteboard.valueOf(LAST_COMPLETED_QUEST_ID);
    request.gameVersion = m_player.gameVersion;
    send(m_register, std::move(request), "Failed to register for push notifications");
}

void PushConnect::Unregister() {
    send(m_unregister, Protocol::Unregister(), "Failed to unregister from push notifications");
}

template <class Request>
void PushConnect::send(
    Quorb::Operation<Request, Protocol::ReplyBase>& operation, Request request, const char* failure) {
    const std::string& id = m_player.installation.InstallId();
    if (!m_server->hasServer() || id.empty()) return;
    request.installId = id;
    request.signature = m_server->clientSignature(id);
    operation.Start(*m_server, std::move(request),
        [failure](auto&, const std::string&) { logWarning("{}", failure); }, {});
}
