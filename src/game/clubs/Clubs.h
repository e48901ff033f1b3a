#pragma once

#include "Feature.h"
#include "clubs/ClubLeaderboards.h"
#include "clubs/ClubResults.h"
#include "net/Operation.h"
#include "net/protocol/ClubRecords.h"
#include "net/protocol/LeaderboardRecords.h"

#include <set>

namespace Clubs {

// The player's club on the server. This class sends the player's requests, and keeps the newest state, club
// and chat; nobody else changes them.
//
// Each function only sends its request. The result comes by OnResult, and changes come by OnChangeState,
// OnChangeClub and OnChangeChat. Some requests have no result that stands for a failure. If one of them
// fails, OnFailure is raised with the result that a success would have had.
class Clubs : public Feature {
public:
    using Action = ClubsServerResultEventArg::Action;
    explicit Clubs(Heart& game);

    ::Event<const ClubsServerResultEventArg&> OnResult;
    ::Event<Action> OnFailure;
    ::Event<> OnChangeState, OnChangeClub, OnChangeChat;
    // The server has said how the player stands now, whether that is new or not. It is asked every half
    // minute on the island, so this also tells when it can be reached again.
    ::Event<> OnStateAnswered;
    ::Event<int, bool> OnFriendInvited;  // whom the player has invited to his club, and whether it worked
    ::Event<const PlayerActionClub&> OnPlayerAction;  // for the statistics

    // ---- Who the player is there ----------------------------------------------------------------
    // False while the player's id is unknown; the server is then asked for it.
    bool EnsureUid();
    // Signs a request with the player's id. While that is unknown, returns false and leaves the request
    // as it is.
    bool GetServerCredentials(Protocol::RequestSigned& request);
    [[nodiscard]] int MyId() const { return m_myUid; }

    // ---- The documents: none until they come, and the last two only while the player is in a club ---
    [[nodiscard]] const std::optional<PlayerState>& MyState() const { return m_myState; }
    [[nodiscard]] const std::optional<Club>& MyClub() const { return m_myClub; }
    [[nodiscard]] const std::optional<Chat>& MyChat() const { return m_myChat; }
    [[nodiscard]] bool isInClub() const { return m_myState && m_myState->clubId != noClub; }
    [[nodiscard]] Roles MyRole() const { return m_myRole; }
    [[nodiscard]] int MyClubPlayersAmountOnStart() const { return m_myClubPlayersAmountOnStart; }
    static Roles GetRole(const std::optional<Club>& club, int playerId);  // Delete: not a member
    void RequestMyState();
    void RequestMyClub();
    void RequestMyChat();

    // ---- Finding a club -------------------------------------------------------------------------
    void RequestRandomClub();
    void RequestClubsToJoin();
    void SearchForClub(const std::string& search);
    void RequestClub(int clubId);
    // The latest answers to the requests above.
    [[nodiscard]] const std::optional<ClubDesc>& RandomClub() const { return m_randomClub; }
    [[nodiscard]] const std::optional<std::vector<ClubDesc>>& ClubsToJoin() const { return m_clubsToJoin; }
    [[nodiscard]] const std::vector<ClubDesc>& SearchClubs() const { return m_searchClubs; }
    // None: nobody is left in that club.
    [[nodiscard]] const std::optional<Club>& GetRequestedClub() const { return m_requestedClub; }

    // ---- Being in a club ------------------------------------------------------------------------
    // Takes from `club` only what its leader chooses: icon, name, description, who may join. False when
    // nothing was sent, because another club is being founded.
    bool CreateClub(const Club& club);
    [[nodiscard]] bool isFounding() const { return m_createClubOperation.IsRunning(); }
    bool UpdateClub(const Club& club);  // false also without a club
    void JoinClub(int id, bool random = false);
    void LeaveMyClub();
    void ChangeClubRole(int playerId, Roles role);
    void AskJoinClub(int clubId);
    void AcceptRejectPlayer(int playerId, bool accept);
    void RequestInviteFriendToMyClub(int invitee);
    void RequestAcceptRejectInviteFriendToClub(int inviter, bool accept, int clubId);
    // Clubs that the player has asked to join, and that haven't answered yet.
    [[nodiscard]] const std::vector<int>& PendingAskJoinClubRequests() const { return m_pendingAsks; }
    void UpdatePlayerState();  // sends what the server doesn't know of the player yet
    static bool UpdateRequired(const Protocol::Text& localId, const std::string& serverId);
    void SetPgsId(const std::string& pgsId);
    void RemovePgsId() { SetPgsId(""); }  // lets the server forget it

    // ---- What is said and given -----------------------------------------------------------------
    void SendChatMessage(MsgType type, const std::string& msg);
    // A line that the player has sent and that isn't in the chat yet. It is shown below the chat, pale. If
    // sending fails it stays until it is sent again or forgotten.
    struct SentLine {
        int id = 0;
        std::string msg;
        std::int64_t since = 0;  // the time of the newest chat message when the line was sent
        bool failed = false;
    };
    [[nodiscard]] const std::vector<SentLine>& SentLines() const { return m_sentLines; }
    void sendAgain(int line);
    void forget(int line);
    void RemoveMessages(const std::vector<Message>& messages, bool handleResult);
    void AcceptLives(const std::vector<Message>& messages);
    void AcceptLanterns(const std::vector<Message>& messages);

    // This many members can help with a request. The functions below take the request's index in the chat.
    static constexpr int mostHelpers = 5;
    enum class CanSendStatus { Allow, NotAsked, CantSendMyself, AlreadySent, Irrelevant };
    [[nodiscard]] CanSendStatus GetCanSendStatus(std::size_t idx, MsgType ask, MsgType sent) const;
    [[nodiscard]] bool CanSendLife(std::size_t idx) const { return life(idx) == CanSendStatus::Allow; }
    [[nodiscard]] bool AlreadySentLife(std::size_t idx) const {
        return life(idx) == CanSendStatus::AlreadySent;
    }
    [[nodiscard]] bool CanSendLantern(std::size_t idx) const { return lantern(idx) == CanSendStatus::Allow; }
    [[nodiscard]] bool AlreadySentLantern(std::size_t idx) const {
        return lantern(idx) == CanSendStatus::AlreadySent;
    }
    [[nodiscard]] int GetLivesAskCount() const { return asks(MsgType::AskLife, MsgType::SentLife); }
    [[nodiscard]] int GetLanternsAskCount() const { return asks(MsgType::AskLantern, MsgType::SentLantern); }
    [[nodiscard]] int CountReceivedLives(std::size_t idx) const {
        return received(idx, MsgType::AskLife, MsgType::SentLife);
    }
    [[nodiscard]] int CountReceivedLanterns(std::size_t idx) const {
        return received(idx, MsgType::AskLantern, MsgType::SentLantern);
    }
    // These two functions count the gifts that the player hasn't accepted yet.
    [[nodiscard]] int GetLivesSendsCount() const { return gifts(MsgType::SentLife); }
    [[nodiscard]] int GetLanternsSendsCount() const { return gifts(MsgType::SentLantern); }

    // Tells the club, once it is loaded, that the player has a new version of the game.
    void AddDevUpdateRequest() { m_devUpdateRequest = true; }
    void SendDevUpdateRequestToServer();

    // ---- Leaderboards of the clubs' events, by the run's id -------------------------------------
    void RequestLeaderboard(std::int64_t eventId);
    void RequestCVCLeaderboard(std::int64_t eventId);
    void RequestFlowerCVCLeaderboard(std::int64_t eventId);
    void RequestSeashellCVCLeaderboard(std::int64_t eventId);
    std::optional<Leaderboard> MyLb;
    std::optional<RelicLeaderboardCVC> MyCVCLb;
    std::optional<FlowerLeaderboardCVC> MyFlowerCVCLb;
    std::optional<SeashellLeaderboardCVC> MySeashellCVCLb;

private:
    template <class Request, class Reply>
    using Call = Quorb::Operation<Request, Reply>;

    // What is reported of a request when it has ended.
    struct Ending {
        std::optional<Action> done;
        std::string said = {};
        std::optional<Action> failed = {};
        std::string failure = {};
        std::optional<PlayerActionClub> deed = {};
    };
    void end(const Ending& ending, bool well);
    template <class Reply>
    bool takeDocuments(const Reply* reply);  // true if the reply is a success
    template <class Request, class Reply>
    void start(Call<Request, Reply>& call, Request request, const Ending& ending);
    template <class Call, class Request>
    void start(Request request, const Ending& ending) {
        start(m_open.add<Call>(), std::move(request), ending);
    }

    template <class Request>
    void introduce(Request& request) const;
    void sign(Protocol::RequestSigned& request) const;

    void tryAnotherUid();
    void SetMyState(const Protocol::Text& text);
    void SetMyClub(const Protocol::Text& text);
    void SetMyChat(const Protocol::Text& text);
    void dropWhatIsOfAnotherClub();
    void RequestMyStateEx();
    void rememberAsks() const;
    void forgetAnsweredAsks();
    void post(MsgType type, const std::string& msg, int line);
    void forgetWhatGotThere();
    [[nodiscard]] CanSendStatus life(std::size_t idx) const {
        return GetCanSendStatus(idx, MsgType::AskLife, MsgType::SentLife);
    }
    [[nodiscard]] CanSendStatus lantern(std::size_t idx) const {
        return GetCanSendStatus(idx, MsgType::AskLantern, MsgType::SentLantern);
    }
    [[nodiscard]] int asks(MsgType ask, MsgType sent) const;
    [[nodiscard]] int gifts(MsgType sent) const;
    [[nodiscard]] int received(std::size_t idx, MsgType ask, MsgType sent) const;
    void tellWhatChanges(const Protocol::RequestUpdateClub& club);
    [[nodiscard]] Protocol::Text facebookId() const;
    template <class Request, class Board>
    void requestBoard(std::int64_t eventId, std::optional<Board>& kept, Action done, const char* kind);

    Heart& m_game;
    int m_myUid = 0;
    Protocol::Text m_myUidSig;
    std::set<std::string> m_foreignUids;  // ids of the player that this server has refused

    std::optional<PlayerState> m_myState;
    std::optional<Club> m_myClub, m_requestedClub;
    std::optional<Chat> m_myChat;
    Roles m_myRole = Roles::Delete;
    int m_myClubPlayersAmountOnStart = 0;
    bool m_firstClubFromServer = true, m_devUpdateRequest = false;
    // The time at which the club last heard of the player, in milliseconds since 1970.
    std::int64_t m_clubActivityUpdated = 0;

    std::optional<ClubDesc> m_randomClub;
    std::optional<std::vector<ClubDesc>> m_clubsToJoin;
    std::vector<ClubDesc> m_searchClubs;
    std::vector<int> m_pendingAsks;
    std::vector<SentLine> m_sentLines;
    int m_lastLine = 0;
    Protocol::Text m_myPgsId;

    // Each of the requests named here can run only once at a time. m_open has those that can run several
    // times at once.
    RequestUidOperation m_requestUidOperation;
    RequestStateOperation m_requestStateOperation;
    RequestStateExOperation m_requestStateExOperation;
    RequestClubOperation m_requestMyClubOperation, m_requestClubOperation;
    RequestChatOperation m_requestChatOperation;
    RandomClubOperation m_randomClubOperation;
    RequestClubsToJoinOperation m_requestClubsToJoinOperation;
    CreateClubOperation m_createClubOperation;
    UpdateClubOperation m_updateClubOperation;
    Quorb::OpenOperations m_open;
};

}  // namespace Clubs
