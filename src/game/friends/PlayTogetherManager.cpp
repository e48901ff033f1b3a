#include "friends/PlayTogetherManager.h"

#include "Engine.h"
#include "clubs/Clubs.h"
#include "data/Digest.h"
#include "player/MonotonicTimer.h"
#include "player/ids/DeviceIds.h"

PlayTogetherManager::PlayTogetherManager(Program& program) : m_program(program) {}

DeviceServices& PlayTogetherManager::services() const {
    return m_program.engine.scene.shared<DeviceServices>();
}

void PlayTogetherManager::begin(Heart& game) {
    services().host->OnMessage.connectOnce(this, &PlayTogetherManager::takeMessage);
    services().googleManager->OnConnectionChange.connectOnce(this, &PlayTogetherManager::handleGoogle);
    game.whiteboard.GetData(PGS_PERMISSION_GRANTED)
        ->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs& change) {
            if (change.newValue == 1) Init();
        });
    Init();
}

void PlayTogetherManager::takeMessage(std::string_view message, const std::string& text) {
    if (message == "PlayTogetherConnectionSucc") {
        PGSid = text;
        SetEnabled(true);
    } else if (message == "PlayTogetherConnectionFail") {
        SetEnabled(false);
        if (text.find("denied") != text.npos) PGSConnectionDeniedResult();
    } else if (message == "GoogleConnectionFail") {
        m_wantsToConnect = false;
        PGSConnectionDeniedResult();
    }
}

// ---- Connecting ---------------------------------------------------------------------------------

void PlayTogetherManager::connect() {
    if (!services().googleManager->IsLoggedIn()) {
        m_wantsToConnect = true;
        return services().googleManager->SignIn();
    }
    OnImport();
    game().whiteboard.GetData(PGS_PERMISSION_GRANTED)->SetValue(1);
    game().SaveWhiteboardData();
    m_program.clock.OnResume.connectOnce(this, &PlayTogetherManager::signInAgain);
    Initialize(true);
}

// Tries again when the player comes back: he may have had to install the games service's own app first.
void PlayTogetherManager::signInAgain() {
    m_program.clock.OnResume.disconnect(this, &PlayTogetherManager::signInAgain);
    if (!m_isEnabled) services().googleManager->Init(true);
}

void PlayTogetherManager::handleGoogle() {
    const bool wanted = std::exchange(m_wantsToConnect, false);
    if (!services().googleManager->IsLoggedIn())
        PGSConnectionDeniedResult();
    else if (wanted)
        connect();
    else if (!m_isEnabled)
        Init();
    OnFriendsChange();
}

// Connects to the games service if the player has allowed it.
void PlayTogetherManager::Init() {
    if (!services().googleManager->IsLoggedIn() || game().whiteboard.valueOf(PGS_PERMISSION_GRANTED) != 1)
        return;
    services().host->call("ChangeGameSignIn");
    Initialize(false);
}

void PlayTogetherManager::Initialize(bool useIntent) {
    UpdatePGSFriends(useIntent);
    game().whiteboard.GetData(PGS_ID)->SetValue(static_cast<int>(murmur3(bytesOf(PGSid), 0)));
}

void PlayTogetherManager::SetEnabled(bool value) {
    const bool changes = std::exchange(m_isEnabled, value) != value;
    if (value) game().feature<Clubs::Clubs>()->SetPgsId(PGSid);
    if (changes) {
        readFriends();
        OnFriendsChange();
    }
    PGSConnectionResult();
}

// ---- The friends --------------------------------------------------------------------------------

// Asks the host to look for friends. With `useIntent`, it may lead the player to the games service's own app.
void PlayTogetherManager::UpdatePGSFriends(bool useIntent) {
    services().host->call("PrepareFriends", useIntent ? "true" : "false");
    m_lastPGSRequest = m_program.clock.getTotalSecondsNow();
}

std::optional<std::vector<std::string>> PlayTogetherManager::LoadFriendsIds() {
    constexpr int MIN_WAIT_TIME = 3, MAX_WAIT_TIME = 15;
    if (!IsEnabled()) return {};
    const auto ids = services().host->list("LoadFriendsIds");
    const int beyondPages = ids ? static_cast<int>(ids->size() % 25) : 0;
    m_adaptableWaitTime = beyondPages < 4 ? 3 * beyondPages + MIN_WAIT_TIME : MAX_WAIT_TIME;
    return ids;
}

// The host gives the friends' ids, names and pictures in three lists of the same order. If the names or
// pictures are too few, the missing ones stay empty.
void PlayTogetherManager::readFriends() {
    m_friends.clear();
    const auto ids = LoadFriendsIds();
    if (!ids) return;
    const auto names = services().host->list("LoadFriendsDisplayNames");
    const auto pictures = services().host->list("LoadFriendsIconImageUri");
    const auto at = [](const auto& list, std::size_t i) {
        return list && i < list->size() ? (*list)[i] : std::string();
    };
    for (std::size_t i = 0; i < ids->size(); ++i)
        m_friends.push_back({(*ids)[i], at(names, i), at(pictures, i)});
}

// Takes turns: asks the host to look for friends, and later reads what it has found.
void PlayTogetherManager::watch() {
    if (!m_isEnabled) return;
    if (!services().googleManager->IsLoggedIn()) return SetEnabled(false);
    const int now = m_program.clock.getTotalSecondsNow(), wait = m_adaptableWaitTime;
    const int sinceRequest = now - m_lastPGSRequest, sinceCheck = now - m_lastPGSCheck;
    if (sinceCheck > wait && sinceRequest > 2 * wait) return UpdatePGSFriends(false);
    if (sinceRequest <= wait || sinceCheck <= 2 * wait) return;
    m_lastPGSCheck = now;
    std::vector<std::string> known, found = LoadFriendsIds().value_or(std::vector<std::string>());
    for (const PGSProfile& one : m_friends) known.push_back(one.id);
    std::ranges::sort(known);
    std::ranges::sort(found);
    if (known == found) return;
    readFriends();
    OnFriendsChange();
}
