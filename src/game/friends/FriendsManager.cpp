#include "friends/FriendsManager.h"

#include "Engine.h"
#include "clubs/Clubs.h"
#include "friends/Friends.h"
#include "friends/PlayTogetherManager.h"
#include "net/ServerConnect.h"
#include "net/protocol/SaveRecords.h"
#include "platform/DeviceServices.h"
#include "player/MonotonicTimer.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

FacebookManager& FriendsManager::facebook() const {
    return *m_game.engine.scene.shared<DeviceServices>().facebookManager;
}

void FriendsManager::begin() {
    facebook().OnFriendsRetrived.connect(this, &FriendsManager::requestFriendsData);
    facebook().OnProfile.connect(this, &FriendsManager::keepProfile);
    facebook().OnSent.connect(this, &FriendsManager::noteSent);
    facebook().OnLoginFail.connect(this, &FriendsManager::sayNotConnected);
    facebook().OnLogout.connect(*this, [this](const std::string& who) {
        Protocol::RequestDisconnectAccount request;
        request.facebookId = who;
        m_game.server.sendRequest(std::move(request));
        requestFriendsData();
    });
    m_game.feature<PlayTogetherManager>()->OnFriendsChange.connect(this, &FriendsManager::requestFriendsData);
    m_game.feature<Clubs::Clubs>()->OnStateAnswered.connect(this, &FriendsManager::askFirst);
    m_game.feature<Clubs::Clubs>()->OnChangeState.connect(this, &FriendsManager::meetNewFriends);
    keepProfile();  // he may have signed in before the game began
}

void FriendsManager::askFirst() {
    m_game.feature<Clubs::Clubs>()->OnStateAnswered.disconnect(this, &FriendsManager::askFirst);
    requestFriendsData();
}

// Asks for the friends again when somebody has followed an invitation of the player's.
void FriendsManager::meetNewFriends() {
    const auto& friends = *m_game.feature<Friends>();
    if (std::ranges::any_of(
            m_game.feature<Clubs::Clubs>()->MyState()->messages, [&friends](const Clubs::Message& message) {
                return message.type == Clubs::MsgType::FriendAdded && !friends.find(message.player);
            }))
        requestFriendsData();
}

// Does nothing until the server knows the player.
void FriendsManager::requestFriendsData() {
    if (!m_game.feature<Clubs::Clubs>()->MyState()) return;
    std::vector<std::string> ids;
    for (const auto& one : facebook().friends()) ids.push_back(one.id);
    m_game.feature<Friends>()->RequestMyFriends(
        std::move(ids), m_game.feature<PlayTogetherManager>()->LoadFriendsIds());
}

// Keeps the player's profile, and tells the server of it. The profile is private: only its id goes into
// crash reports.
void FriendsManager::keepProfile() {
    const std::string& profile = facebook().profile();
    if (profile.empty()) return;
    m_game.prefs.Set("fb_profile", profile);
    m_game.engine.crashes.setKey("Facebook profile", facebook().ownerId());
    m_game.feature<Clubs::Clubs>()->UpdatePlayerState();
}

// For each friend who has been sent a gift, notes the time a day from now in the player's state.
void FriendsManager::noteSent(const FacebookManager::Sent& sent) {
    constexpr int ASK_SEND_LIFE_LIMIT_TIME_SEC = 24 * 3600;
    const bool life = sent.action == FacebookManager::SEND_LIFE_ACTION;
    const int until = m_game.clock.getTotalSecondsNow() + ASK_SEND_LIFE_LIMIT_TIME_SEC;
    for (const std::string& id : sent.to)
        if (facebook().getFriendDataByID(id))
            m_game.whiteboard.SetKeyValue((life ? "SendFriendLife_" : "SendFriendLantern_") + id, until);
    if (!sent.request.empty()) m_game.SaveWhiteboardData();
}

void FriendsManager::sayNotConnected(const std::string& reason) {
    if (reason == "Cancelled") return;
    const SceneObject* const popup = m_notConnected.ask(
        m_game.assetManager, CONNECTION_LOST_POPUP_BUNDLES, {{"RetryButton"}, {"CloseButton"}});
    if (popup) writePart(*popup, "RetryButton/Label", L::t("OK"));
}
