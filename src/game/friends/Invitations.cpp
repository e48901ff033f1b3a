#include "friends/Invitations.h"

#include "Engine.h"
#include "base/Log.h"
#include "clubs/Clubs.h"
#include "device/Desktop.h"
#include "friends/Friends.h"
#include "net/protocol/ReportRecords.h"
#include "platform/DeviceServices.h"
#include "player/ids/DeviceIds.h"
#include "settings/Mail.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"

namespace {

constexpr std::string_view platformName(Protocol::PlatformId platform) {
    using enum Protocol::PlatformId;
    return platform == iOS ? "iOS" : platform == Android ? "Android" : platform == Amazon ? "Amazon" : "Web";
}

}  // namespace

void Invitations::begin(Heart& game) {
    m_invited = m_listens = false;
    if (m_inviter) game.feature<Clubs::Clubs>()->OnStateAnswered.connectOnce(this, &Invitations::befriend);
    m_program.engine.scene.shared<DeviceServices>().links->listen(*this, [this](const std::string& link) {
        m_followed.push_back(link);
        if (m_listens)
            take();
        else
            OnWait();
    });
}

void Invitations::invite() {
    auto* const clubs = game().feature<Clubs::Clubs>();
    if (!clubs->EnsureUid())
        return game().popups.ShowFlyingMessage("Nobody answers yet. One moment, please.");
    if (std::exchange(m_invited, true)) return;
    OnInvite();
    const Device& device = m_program.engine.device;
    const std::string site = m_program.engine.settings.server("invitation");
    const std::string link = fmt::format("{}?pid={}&pname={}&platform={}", site.empty() ? "corvane:" : site,
        clubs->MyId(), Mail::MyEscapeURL(game().whiteboard.PlayerName),
        platformName(Protocol::platformOf(device.system(), device.model())));
    m_program.engine.scene.shared<DeviceServices>().links->shorten(
        {.link = link,
            .prefix = site + "/Corvane",
            .package = m_program.engine.settings.storeId,
            .title = L::t("Friend Invitation - Corvane"),
            .description = L::t("Open the link to start Corvane or download the game"),
            .image = site + "/thumbnail.png"},
        [this, life = lifeToken()](const std::string& made, const std::string& error) {
            if (!life.alive()) return;
            m_invited = false;
            if (error.empty()) return share(made);
            logError("GetShortLinkAsync encountered an error: {}", error);
            game().popups.ShowFlyingMessage("This didn't work. Please try again.");
        });
}

// If the device can't share the link it is copied, and the player sends it himself.
void Invitations::share(const std::string& link) {
    logInfo("InviteFriendsToGame");
    if (m_program.engine.scene.shared<DeviceServices>().host->call("sendDeepLink", link)) return;
    copyText(link);
    game().popups.ShowFlyingMessage("The invitation is copied. Send it to a friend!");
}

void Invitations::listen() {
    if (std::exchange(m_listens, true)) return;
    // INSTALLED_VIA_DEEP_LINK is 1 in the first run that listens, until a link comes. Later it is 2. A
    // link that comes while it is 1 has led the player to the game.
    const WhiteboardEntry installed = game().whiteboard.GetData(INSTALLED_VIA_DEEP_LINK);
    if (!std::exchange(m_runNoted, true) && installed->Value() < 2) {
        installed->add(1);
        game().SaveWhiteboardData();
    }
    take();
}

void Invitations::take() {
    for (const std::string& link : std::exchange(m_followed, {})) onDynamicLink(link);
}

void Invitations::onDynamicLink(const std::string& link) {
    logInfo("Received dynamic link");  // it names the friend who has sent it
    const WhiteboardEntry installed = game().whiteboard.GetData(INSTALLED_VIA_DEEP_LINK);
    if (installed->Value() == 1) {
        installed->SetValue(2);
        game().SaveWhiteboardData();
        OnInstalledByFriend(valueIn(link, "pid").value_or(""), valueIn(link, "platform").value_or(""));
    }
    const auto id = numberFrom<int>(valueIn(link, "pid").value_or(""));
    if (!id) return logWarning("Dynamic link can not be parsed");
    m_inviter = id;
    befriend();
}

void Invitations::befriend() {
    auto& clubs = *game().feature<Clubs::Clubs>();
    if (!m_inviter) return;
    if (!clubs.EnsureUid()) return (void)clubs.OnStateAnswered.connectOnce(this, &Invitations::befriend);
    auto* const friends = game().feature<Friends>();
    if (friends->RequestAddFriend(*std::exchange(m_inviter, {})))
        friends->OnFriendAdd.connectOnce(this, &Invitations::handleFriendAdd);
}

void Invitations::handleFriendAdd(bool success) {
    game().feature<Friends>()->OnFriendAdd.disconnect(this, &Invitations::handleFriendAdd);
    game().popups.ShowFlyingMessage(success ? "Friend was added" : "Failed to add this friend");
}

std::optional<std::string> Invitations::valueIn(std::string_view link, std::string_view name) {
    std::optional<std::string> found;
    for (const std::string& piece : split(link.substr(link.find('?') + 1), '&')) {
        const std::vector<std::string> parts = split(piece, '=');
        if (parts.front() != name) continue;
        const std::string value = parts.size() == 2 ? parts[1] : "";
        found = found ? *found + "," + value : value;
    }
    return found;
}
