#pragma once

#include "platform/SignIn.h"
#include "platform/SocialNetwork.h"

#include <memory>
#include <optional>
#include <vector>

// The player on the social network: whether he is in, which of his friends there play the game, and
// what they have sent to him.
class FacebookManager : public SignInService {
public:
    static constexpr const char* SEND_LIFE_ACTION = "send_life";
    static constexpr const char* SEND_LANTERNS_ACTION = "send_lanterns";
    static constexpr const char* ASK_LIFE_ACTION = "ask_life";
    static constexpr const char* ASK_LANTERN_ACTION = "ask_lantern";

    struct FriendData {
        std::string id, name, photo_url;
    };
    // Something that a friend has sent or asks for.
    struct FBRequestData {
        std::string SenderId, RequestId, Action, timeCreated;
    };
    enum class FBRequestResult {
        RR_SENDLIFE_SUCCESS,
        RR_SENDLIFE_FAIL,
        RR_ASKLIFE_SUCCESS,
        RR_ASKLIFE_FAIL,
        RR_DELETE_SUCCESS,
        RR_DELETE_FAIL,
        RR_SEND_LANTERNS_SUCCESS,
        RR_SEND_LANTERNS_FAIL,
        RR_ASK_LANTERNS_SUCCESS,
        RR_ASK_LANTERNS_FAIL,
        RR_DELETE_LANTERNS_SUCCESS,
        RR_DELETE_LANTERNS_FAIL
    };
    // A message that was sent to friends. `request` is the network's number for it.
    struct Sent {
        std::string action, request;
        std::vector<std::string> to;
    };

    explicit FacebookManager(std::unique_ptr<SocialNetwork> network = std::make_unique<NoSocialNetwork>())
        : m_network(std::move(network)) {}

    // ---- Signing in -----------------------------------------------------------------------------
    void Init();
    [[nodiscard]] bool available() const override { return m_network->available(); }
    [[nodiscard]] bool IsLoggedIn() const override { return m_loggedIn && m_network->IsLoggedIn(); }
    void Login() override;  // only reads the friends again if the player is logged in already
    void Logout();
    [[nodiscard]] std::string accessToken() const { return m_network->accessToken(); }  // proves who he is
    Event<const std::string&> OnLogin;      // with the access token
    Event<const std::string&> OnLoginFail;  // "Cancelled" or "Error"
    Event<const std::string&> OnLogout;     // the player's id on the network

    // ---- Who he is, and his friends -------------------------------------------------------------
    void RetrieveFriendsFromFB();
    Event<> OnFriendsRetrived;
    [[nodiscard]] const std::vector<FriendData>& friends() const { return m_friends; }
    // Null if no friend has this id.
    [[nodiscard]] const FriendData* getFriendDataByID(std::string_view id) const;
    [[nodiscard]] const std::string& ownerId() const { return m_ownerID; }
    // What the network tells about the player, as JSON.
    [[nodiscard]] const std::string& profile() const { return m_profile; }
    Event<> OnProfile;

    // ---- What friends have sent -----------------------------------------------------------------
    void RetrieveRequestsFromFB();
    Event<> OnRequestRetrived;
    [[nodiscard]] const std::vector<FBRequestData>& requests() const { return m_requests; }
    [[nodiscard]] int count(std::initializer_list<std::string_view> actions) const;
    [[nodiscard]] int GetInboxSendsCount() const { return count({SEND_LIFE_ACTION}); }
    [[nodiscard]] int GetInboxAskCount() const { return count({ASK_LIFE_ACTION}); }
    [[nodiscard]] int GetLanternsSendsCount() const { return count({SEND_LANTERNS_ACTION}); }
    void DeleteAppRequest(const std::vector<FBRequestData>& requests);  // to be called once they are answered

    // ---- What he sends --------------------------------------------------------------------------
    void SendLife(std::vector<std::string> recipients);
    void SendLanterns(std::vector<std::string> recipients);
    void ShowInviteDialog();
    Event<FBRequestResult> OnRequestResult;
    Event<const Sent&> OnSent;

private:
    struct Gift;
    void send(const Gift& gift, std::vector<std::string> recipients);
    void completeLogin();
    void RetrieveUserDataFromFB();
    void takeRequests(const std::string& text);
    SocialNetwork::Answered whileThere(std::function<void(const SocialNetwork::Answer&)> handle) const;

    std::unique_ptr<SocialNetwork> m_network;
    bool m_loggedIn = false;
    std::vector<FriendData> m_friends;
    std::vector<FBRequestData> m_requests;
    std::string m_ownerID, m_profile;
};
