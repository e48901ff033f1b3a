#include "friends/Friends.h"

#include "Engine.h"
#include "clubs/Clubs.h"
#include "clubs/DocumentText.h"
#include "net/ServerConnect.h"
#include "player/MonotonicTimer.h"

// Fills in who the player is, and his local time, since the server counts days by his own clock. Gives
// nothing if the server doesn't know him yet.
template <class Request>
std::optional<Request> Friends::signedRequest() const {
    Request request;
    if (!m_game.feature<Clubs::Clubs>()->GetServerCredentials(request)) return {};
    if constexpr (requires { request.localTime; })
        request.localTime = m_game.engine.clock.localMilliseconds() / 1000;
    return request;
}

void Friends::begin() { m_game.clock.OnNewDate.connect(this, &Friends::forgetDeeds); }

const Friend* Friends::find(int playerId) const {
    const auto found = std::ranges::find(m_myFriends, playerId, &Friend::playerId);
    return found == m_myFriends.end() ? nullptr : &*found;
}

// While the server is being asked, it isn't asked for the same people again. If a service names others
// meanwhile, the server is asked for them next.
void Friends::RequestMyFriends(Protocol::List<std::string> fbIds, Protocol::List<std::string> pgsIds) {
    m_named = {std::move(fbIds), std::move(pgsIds)};
    if (m_requestFriendsOperation.IsRunning()) return;
    auto asked = signedRequest<Protocol::RequestFriends>();
    if (!asked) return;
    std::tie(asked->fbIds, asked->pgsIds) = m_named;
    const auto askForOthers = [this](const Protocol::RequestFriends& sent) {
        if (m_named != std::pair(sent.fbIds, sent.pgsIds)) RequestMyFriends(m_named.first, m_named.second);
    };
    m_requestFriendsOperation.Start(
        m_game.server, std::move(*asked), [askForOthers](auto& sent, auto&) { askForOthers(sent); },
        [this, askForOthers](auto& sent, const Protocol::ReplyFriends* reply) {
            askForOthers(sent);
            if (!reply || !reply->IsSuccess()) return;
            m_myFriends.clear();
            for (const std::string& text : reply->friends.value_or(std::vector<std::string>()))
                AddFriend(text);
            sortByLevel();
            ApplyAskSend(reply->askSend);
        });
}

void Friends::AddFriend(const std::string& friendText) {
    auto one = Clubs::documentFrom<Friend>(friendText, "a friend");
    if (!one) return;
    std::erase_if(m_myFriends, [&](const Friend& other) { return other.playerId == one->playerId; });
    m_myFriends.push_back(std::move(*one));
}

void Friends::sortByLevel() {
    std::ranges::stable_sort(m_myFriends, std::greater(), &Friend::level);
    if (m_myFriends.size() > most) m_myFriends.resize(most);
}

// Takes in what the player has done for each friend today. Also drops everybody whom neither a service nor
// the player names as a friend any more.
void Friends::ApplyAskSend(std::optional<Protocol::AskSend> askSend) {
    m_askSend = std::move(askSend).value_or(Protocol::AskSend());
    for (Friend& one : m_myFriends) {
        const auto found = m_askSend.find(one.playerId);
        const int deeds = found == m_askSend.end() ? 0 : found->second;
        one.canSendLife = (deeds & LivesSENT) == 0;
        one.canAskLife = (deeds & LivesASKED) == 0;
        one.canSendLantern = (deeds & LanternsSENT) == 0;
        one.canAskLantern = (deeds & LanternsASKED) == 0;
        one.corvaneFriend |= (deeds & GAMEFRIEND) != 0;
    }
    std::erase_if(
        m_myFriends, [](const Friend& one) { return !one.fbId && one.pgsId == "" && !one.corvaneFriend; });
    OnChangeData();
}

void Friends::forgetDeeds() {
    Protocol::AskSend newDay = m_askSend;
    for (auto& [id, deeds] : newDay) deeds &= GAMEFRIEND;
    ApplyAskSend(std::move(newDay));
}

bool Friends::RequestAddFriend(int friendId) {
    auto asked = signedRequest<Protocol::RequestAddFriend>();
    if (!asked || friendId == asked->playerId || find(friendId) || m_myFriends.size() >= most) return false;
    asked->friendId = friendId;
    m_add.Start(
        m_game.server, std::move(*asked), [this](auto&, const std::string&) { OnFriendAdd(false); },
        [this](const Protocol::RequestAddFriend& sent, const Protocol::ReplyAddFriend* reply) {
            if (!reply || !reply->IsSuccess()) return OnFriendAdd(false);
            AddFriend(reply->friendDocument.value_or(""));
            sortByLevel();
            Protocol::AskSend known = m_askSend;
            known[sent.friendId] |= GAMEFRIEND;
            ApplyAskSend(std::move(known));
            OnFriendAdd(true);
        });
    return true;
}

void Friends::RequestRemoveFriend(int friendId, std::function<void()> removed) {
    auto asked = signedRequest<Protocol::RequestRemoveFriend>();
    if (!asked) return OnFailure();
    asked->friendId = friendId;
    m_remove.Start(
        m_game.server, std::move(*asked), [this](auto&, const std::string&) { OnFailure(); },
        [this, removed = std::move(removed)](
            const Protocol::RequestRemoveFriend& sent, const Protocol::ReplyRemoveFriend* reply) {
            if (!reply || !reply->IsSuccess()) return OnFailure();
            std::erase_if(m_myFriends, [&](const Friend& one) { return one.playerId == sent.friendId; });
            OnChangeData();
            removed();
        });
}

template <class Request, class Reply>
void Friends::request(Quorb::Operation<Request, Reply>& operation, std::vector<int> ids) {
    auto asked = signedRequest<Request>();
    if (!asked) return OnFailure();
    asked->friendIds = std::move(ids);
    operation.Start(
        m_game.server, std::move(*asked), [this](auto&, const std::string&) { OnFailure(); },
        [this](auto&, const Reply* reply) {
            if (!reply || !reply->IsSuccess()) return OnFailure();
            ApplyAskSend(reply->askSend);
        });
}

void Friends::RequestSendLives(std::vector<int> ids) { request(m_sendLives, std::move(ids)); }
void Friends::RequestAskLives(std::vector<int> ids) { request(m_askLives, std::move(ids)); }
void Friends::RequestSendLanterns(std::vector<int> ids) { request(m_sendLanterns, std::move(ids)); }
void Friends::RequestAskLanterns(std::vector<int> ids) { request(m_askLanterns, std::move(ids)); }
