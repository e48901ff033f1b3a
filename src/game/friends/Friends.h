#pragma once

#include "Feature.h"
#include "friends/Friend.h"
#include "net/Operation.h"
#include "net/protocol/FriendRecords.h"

// The player's friends, as the game server knows them, and what he has done for each of them today. The
// server counts that; at the player's midnight a new day begins for all of them.
class Friends : public Feature {
public:
    static constexpr std::size_t most = 500;
    enum Deed : std::uint8_t {
        LivesSENT = 1,
        LivesASKED = 2,
        GAMEFRIEND = 4,  // not a deed: the friend was added in the game
        LanternsSENT = 8,
        LanternsASKED = 16
    };

    explicit Friends(Heart& game) : m_game(game) {}
    void begin() override;

    [[nodiscard]] const std::vector<Friend>& MyFriends() const { return m_myFriends; }  // highest level first
    [[nodiscard]] const Friend* find(int playerId) const;

    Event<> OnChangeData;
    Event<bool> OnFriendAdd;  // whether it worked
    Event<> OnFailure;        // another request has failed

    // Nothing is sent while the server doesn't know the player.
    void RequestMyFriends(Protocol::List<std::string> fbIds, Protocol::List<std::string> pgsIds);
    // False when nothing was sent, as for somebody who is a friend already.
    bool RequestAddFriend(int friendId);
    void RequestRemoveFriend(int friendId, std::function<void()> removed);
    void RequestSendLives(std::vector<int> ids);
    void RequestAskLives(std::vector<int> ids);
    void RequestSendLanterns(std::vector<int> ids);
    void RequestAskLanterns(std::vector<int> ids);

private:
    void AddFriend(const std::string& friendText);
    void ApplyAskSend(std::optional<Protocol::AskSend> askSend);
    void sortByLevel();
    template <class Request>
    [[nodiscard]] std::optional<Request> signedRequest() const;
    template <class Request, class Reply>
    void request(Quorb::Operation<Request, Reply>& operation, std::vector<int> ids);
    void forgetDeeds();

    Heart& m_game;
    std::vector<Friend> m_myFriends;
    Protocol::AskSend m_askSend;
    RequestFriendsOperation m_requestFriendsOperation;
    std::pair<Protocol::List<std::string>, Protocol::List<std::string>> m_named;  // latest friends elsewhere
    RequestAddFriendOperation m_add;
    RequestRemoveFriendOperation m_remove;
    RequestSendLivesOperation m_sendLives;
    RequestAskLivesOperation m_askLives;
    RequestSendLanternsOperation m_sendLanterns;
    RequestAskLanternsOperation m_askLanterns;
};
