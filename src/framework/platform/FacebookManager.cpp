/*
 * Turns the answers of a social network into a login state, a list of friends, a profile and an
 * inbox of requests, and announces changes through events. Init() and Login() both lead to
 * completeLogin(), which asks for friends and profile without waiting for either; the answer about
 * friends then sets off the fetching of requests. Answers may come after the manager is gone, so
 * callbacks check a life token before they use it. JSON is parsed without exceptions, and text
 * that can't be parsed is treated like an answer without the wanted members.
 */
#include "platform/FacebookManager.h"

#include "base/Log.h"
#include "data/Json.h"
#include "text/Text.h"

#include <fmt/ranges.h>

#include <algorithm>

using Answer = SocialNetwork::Answer;

namespace {

// The text to which a path of members leads, if there is one.
std::optional<std::string> textAt(const Json& json, std::initializer_list<const char*> path) {
    // For {"from": {"id": "7"}} the path "from", "id" gives "7". A missing member, a step into
    // something that isn't an object, or an end that isn't a string, such as the number 7, gives
    // nothing. So does the discarded value that a failed parse returns.
    const Json* at = &json;
    for (const char* member : path) {
        const auto found = at->is_object() ? at->find(member) : at->end();
        if (!at->is_object() || found == at->end()) return {};
        at = &*found;
    }
    return at->is_string() ? std::optional(at->get<std::string>()) : std::nullopt;
}

// The entries of an answer; none when it holds no list.
const Json* entriesIn(const Json& answer) {
    // The result points into `answer`, so callers keep the parsed JSON in a local variable for as
    // long as they use the entries.
    const auto data = answer.is_object() ? answer.find("data") : answer.end();
    return answer.is_object() && data != answer.end() && data->is_array() ? &*data : nullptr;
}

}  // namespace

// Wraps a handler so that it isn't called once this manager is gone.
SocialNetwork::Answered FacebookManager::whileThere(std::function<void(const Answer&)> handle) const {
    // The token is captured by value, so checking it doesn't touch the manager. The handlers
    // themselves hold a plain `this`.
    return [life = lifeToken(), handle = std::move(handle)](const Answer& answer) {
        if (life.alive()) handle(answer);
    };
}

// ---- Signing in ---------------------------------------------------------------------------------

void FacebookManager::Init() {
    m_network->Init([this, life = lifeToken()] {
        // This callback takes no Answer, so it can't go through whileThere() and checks its own
        // token. That check has to come first, because m_network belongs to the manager. Even if
        // the network reports a login, a small request must succeed before the player counts as
        // logged in.
        if (!life.alive() || !m_network->IsLoggedIn()) return;
        m_network->get("/me?fields=id", whileThere([this](const Answer& answer) {
            if (answer.ok())
                completeLogin();
            else
                logInfo("<FB> IS NOT CONNECTED");
        }));
    });
}

void FacebookManager::Login() {
    if (IsLoggedIn()) return completeLogin();
    m_network->LogIn({"public_profile", "email", "user_friends"}, whileThere([this](const Answer& answer) {
        // Asks the network and not IsLoggedIn(), which also needs m_loggedIn, and that is set only
        // in completeLogin(). An answer that brings neither a login nor an error text is reported
        // as "Cancelled".
        if (!answer.cancelled && m_network->IsLoggedIn()) return completeLogin();
        OnLoginFail(answer.cancelled || answer.error.empty() ? "Cancelled" : "Error");
    }));
}

void FacebookManager::completeLogin() {
    // Set first, because RetrieveFriendsFromFB() and listeners of OnLogin that ask IsLoggedIn()
    // would otherwise find the player logged out.
    m_loggedIn = true;
    OnLogin(m_network->accessToken());
    RetrieveFriendsFromFB();
    RetrieveUserDataFromFB();
}

void FacebookManager::Logout() {
    logInfo("<FB> Logout called");
    if (!IsLoggedIn()) return;
    logInfo("<FB> logging out");
    m_loggedIn = false;
    m_network->LogOut();
    m_friends.clear();
    // Comes last, so listeners already see a logged-out player without friends. m_ownerID is kept,
    // so the event can still name who has left.
    OnLogout(m_ownerID);
}

// ---- Who he is, and his friends -----------------------------------------------------------------

void FacebookManager::RetrieveFriendsFromFB() {
    if (!IsLoggedIn()) return;
    m_network->get(
        "/me/friends?fields=id,name,picture.width(130)&limit=100", whileThere([this](const Answer& answer) {
            // The old list goes even when the request has failed, and then nothing is announced
            // and no requests are fetched. An answer without a readable list still counts as an
            // empty one and is announced.
            m_friends.clear();
            if (!answer.ok()) return;
            const Json friends = Json::parse(answer.text, nullptr, false);
            if (const Json* entries = entriesIn(friends))
                for (const Json& one : *entries)
                    if (const auto id = textAt(one, {"id"}))
                        m_friends.push_back({*id, textAt(one, {"name"}).value_or(""),
                            textAt(one, {"picture", "data", "url"}).value_or("")});
            OnFriendsRetrived();
            RetrieveRequestsFromFB();
        }));
}

// The pointer leads into m_friends and is valid only until the list is next cleared or filled.
const FacebookManager::FriendData* FacebookManager::getFriendDataByID(std::string_view id) const {
    const auto found = std::ranges::find(m_friends, id, &FriendData::id);
    return found == m_friends.end() ? nullptr : &*found;
}

void FacebookManager::RetrieveUserDataFromFB() {
    m_network->get("/me?fields=id,first_name,last_name,gender,email,locale,age_range,picture",
        whileThere([this](const Answer& answer) {
            const auto id =
                answer.ok() ? textAt(Json::parse(answer.text, nullptr, false), {"id"}) : std::nullopt;
            // Without an id the earlier owner and profile both stay, so the two always come from
            // the same answer.
            if (!id) return;
            m_ownerID = *id;
            m_profile = answer.text;
            OnProfile();
        }));
}

// ---- What friends have sent ---------------------------------------------------------------------

void FacebookManager::RetrieveRequestsFromFB() {
    if (!IsLoggedIn()) return;
    m_network->get("/me/apprequests?fields=from,data,created_time", whileThere([this](const Answer& answer) {
        logInfo("<FB> HandleFBAppRequestData called");
        // The inbox is emptied before the answer is checked. OnRequestRetrived comes from
        // takeRequests() alone, so after an error or an empty answer listeners hear nothing.
        m_requests.clear();
        if (!answer.ok()) return logInfo("<FB> Error {}", answer.error);
        if (!answer.text.empty()) takeRequests(answer.text);
    }));
}

// Reads what friends have sent. Keeps only one request of each kind from each friend. The others are read
// again once that one is answered.
void FacebookManager::takeRequests(const std::string& text) {
    const Json answer = Json::parse(text, nullptr, false);
    const Json* const entries = entriesIn(answer);
    if (!entries) return logInfo("<FB> AppRequestData can not be parsed");
    for (const Json& entry : *entries) {
        // Each value is paired with its key, so that the loop below can log every missing member
        // by name before the entry is dropped.
        const struct {
            const char* key;
            std::optional<std::string> value;
        } members[] = {{"id", textAt(entry, {"id"})}, {"data", textAt(entry, {"data"})},
            {"from", textAt(entry, {"from", "id"})}, {"created_time", textAt(entry, {"created_time"})}};
        bool whole = true;
        for (const auto& [key, value] : members)
            if (!value) {
                logError("Request Error: Missing Key ({})", key);
                whole = false;
            }
        // FBRequestData begins with the sender, hence the order 2, 0, 1, 3. These indices depend
        // on the order of `members` above.
        if (whole)
            m_requests.push_back(
                {*members[2].value, *members[0].value, *members[1].value, *members[3].value});
    }
    // Unique drops only neighbours that are equal, so the requests are sorted by sender and action
    // first. The sort is stable, so of each kind the one that the network listed first remains.
    // From B send_life 1, A ask_life 2, B send_life 3 the sort makes 2, 1, 3, and 2 and 1 are
    // kept.
    const auto kind = [](const FBRequestData& one) { return std::tie(one.SenderId, one.Action); };
    std::ranges::stable_sort(m_requests, {}, kind);
    const auto doubles = std::ranges::unique(m_requests, {}, kind);
    m_requests.erase(doubles.begin(), doubles.end());
    OnRequestRetrived();
}

// Counts after doubles are removed: two lives from the same friend count as one.
int FacebookManager::count(std::initializer_list<std::string_view> actions) const {
    return static_cast<int>(std::ranges::count_if(m_requests, [&](const FBRequestData& one) {
        return std::ranges::find(actions, std::string_view(one.Action)) != actions.end();
    }));
}

void FacebookManager::DeleteAppRequest(const std::vector<FBRequestData>& requests) {
    // The ids are copied before anything is erased, because a caller may pass requests() itself.
    // The requests leave the inbox at once, without waiting for the network's answer.
    std::vector<std::string> ids;
    for (const FBRequestData& one : requests) ids.push_back(one.RequestId);
    std::erase_if(m_requests,
        [&](const FBRequestData& one) { return std::ranges::find(ids, one.RequestId) != ids.end(); });
    // One id, 12, gives "/12"; 12 and 15 give "/?ids=12,15".
    const std::string path =
        ids.size() == 1 ? "/" + ids.front() : fmt::format("/?ids={}", fmt::join(ids, ","));
    m_network->remove(path, whileThere([this](const Answer& answer) {
        logInfo("<FB> HandleDeleteAppRequest called: {}", answer.text);
        OnRequestResult(answer.ok() ? FBRequestResult::RR_DELETE_SUCCESS : FBRequestResult::RR_DELETE_FAIL);
    }));
}

// ---- What he sends ------------------------------------------------------------------------------

struct FacebookManager::Gift {
    // send() copies these pointers into its callback, so they must lead to text that lives on,
    // such as literals.
    const char *message, *action, *title;
    FBRequestResult done, failed;
};

void FacebookManager::SendLife(std::vector<std::string> recipients) {
    send({"I'm sending life to you", SEND_LIFE_ACTION, "Sending Life", FBRequestResult::RR_SENDLIFE_SUCCESS,
             FBRequestResult::RR_SENDLIFE_FAIL},
        std::move(recipients));
}

void FacebookManager::SendLanterns(std::vector<std::string> recipients) {
    send({"I'm sending lantern to you", SEND_LANTERNS_ACTION, "Sending Lanterns",
             FBRequestResult::RR_SEND_LANTERNS_SUCCESS, FBRequestResult::RR_SEND_LANTERNS_FAIL},
        std::move(recipients));
}

void FacebookManager::send(const Gift& gift, std::vector<std::string> recipients) {
    m_network->send({gift.message, std::move(recipients), gift.action, gift.title},
        whileThere([this, gift](const Answer& answer) {
            // The result is announced for success and failure alike, OnSent only after success.
            // The recipients were moved into the request, so those in OnSent come from the answer:
            // "to": "11,12" becomes two entries.
            OnRequestResult(answer.ok() ? gift.done : gift.failed);
            if (!answer.ok()) return;
            const Json sent = Json::parse(answer.text, nullptr, false);
            OnSent({gift.action, textAt(sent, {"request"}).value_or(""),
                split(textAt(sent, {"to"}).value_or(""), ',')});
        }));
}

// The answer is only logged, so neither OnRequestResult nor OnSent tells of an invitation.
void FacebookManager::ShowInviteDialog() {
    if (IsLoggedIn())
        m_network->send({.message = "Come play this great game!"},
            whileThere([](const Answer&) { logInfo("<FB> handleInvite"); }));
}
