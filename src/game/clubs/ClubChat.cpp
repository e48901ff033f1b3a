/*
 * Sends the player's chat lines, requests and notices to the club, accepts or removes messages
 * that came to him, and works out from the chat which requests he can still answer. A typed line
 * waits in m_sentLines from SendChatMessage until the server accepts it, it turns up in the chat,
 * or the player drops it after a failure. Other message types pass through the same post but leave
 * no entry there. The questions about requests store nothing: they scan m_myChat afresh on each
 * call and rely on its order, oldest first.
 */
#include "clubs/Requests.h"

namespace Clubs {

namespace {

// Without withType the type goes out as 0, whatever the message holds; accepting lives and
// lanterns works this way, while removing sends the real type.
std::vector<Protocol::MsgId> idsOf(const std::vector<Message>& messages, bool withType) {
    std::vector<Protocol::MsgId> ids;
    for (const Message& message : messages)
        ids.push_back({message.time, message.player, withType ? static_cast<int>(message.type) : 0});
    return ids;
}

}  // namespace

// ---- What the player says -----------------------------------------------------------------------

void Clubs::SendChatMessage(MsgType type, const std::string& msg) {
    // The time of the newest message known at sending. forgetWhatGotThere compares with it, so
    // that an older message with the same words isn't taken for this line.
    const std::int64_t since = m_myChat && !m_myChat->messages.empty() ? m_myChat->messages.back().time : 0;
    if (type == MsgType::Chat) m_sentLines.push_back({++m_lastLine, msg, since});
    post(type, msg, type == MsgType::Chat ? m_lastLine : 0);
}

void Clubs::post(MsgType type, const std::string& msg, int line) {
    using enum Action;
    Ending ending{.done = SendMessage,
        .said = "Send message succeeded.",
        .failed = SendMessageFail,
        .failure = "Send message failed."};
    if (type == MsgType::AskLife) {
        ending.done = SendMessageAskLife;
        ending.failed = SendMessageAskLifeFail;
    }
    if (type == MsgType::AskLantern) {
        ending.done = SendMessageAskLanterns;
        ending.failed = SendMessageAskLanternsFail;
    }
    if (type == MsgType::Chat) ending.deed = {ClubAction::Chat, "", msg};
    if (type == MsgType::AskLife) ending.deed = {ClubAction::AskClubForLive};
    if (type == MsgType::SentLife) ending.deed = {ClubAction::SentLive, msg};
    const auto fail = [this, ending, line] {
        for (SentLine& one : m_sentLines)
            if (one.id == line) one.failed = true;
        OnChangeChat();
        if (line != 0) RequestMyChat();  // the line may have arrived all the same
        end(ending, false);
    };
    if (!m_myClub) {
        RequestMyClub();  // so that the next try may work
        return fail();
    }
    Protocol::RequestAddMessage request;
    sign(request);
    request.clubId = m_myClub->id;
    request.name = m_game.whiteboard.PlayerName;
    request.msg = msg;
    request.type = static_cast<int>(type);
    m_open.add<RequestAddMessageOperation>().Start(
        m_game.server, std::move(request), [fail](auto&, const std::string&) { fail(); },
        [this, fail, ending, line](auto&, const Protocol::ReplyChat* reply) {
            if (!reply || !reply->IsSuccess()) return fail();
            const bool well = takeDocuments(reply);
            // The server has accepted the line, so it goes even if takeDocuments returned false;
            // that result only decides how the ending is reported.
            std::erase_if(m_sentLines, [line](const SentLine& one) { return one.id == line; });
            end(ending, well);
        });
    OnChangeChat();
}

// Drops sent lines that are in the chat although their answers got lost.
void Clubs::forgetWhatGotThere() {
    // Each chat message can account for one sent line at most. Say "hi" was sent twice, both with
    // since 100, and the chat shows one "hi" at 150: the first entry goes and the other's since
    // rises to 150. Without that rise, the next call would match the same message again and drop a
    // line that may never have arrived.
    if (m_sentLines.empty() || !m_myChat) return;
    for (const Message& there : m_myChat->messages) {
        if (there.type != MsgType::Chat || there.player != m_myUid) continue;
        const auto isIt = [&there](
                              const SentLine& one) { return one.since < there.time && one.msg == there.msg; };
        const auto line = std::ranges::find_if(m_sentLines, isIt);
        if (line == m_sentLines.end()) continue;
        m_sentLines.erase(line);
        for (SentLine& other : m_sentLines) other.since = std::max(other.since, there.time);
    }
}

// Only a failed line is sent again, and clearing the mark first makes a repeated call do nothing
// while the line is under way. The entry keeps its old since, so an earlier try that did arrive
// can still be recognised. The text is copied because post works on m_sentLines, where the
// original lives.
void Clubs::sendAgain(int line) {
    for (SentLine& one : m_sentLines)
        if (one.id == line && std::exchange(one.failed, false))
            return post(MsgType::Chat, std::string(one.msg), line);
}

void Clubs::forget(int line) {
    // A line still under way stays, since its answer may yet come.
    std::erase_if(m_sentLines, [line](const SentLine& one) { return one.id == line && one.failed; });
    OnChangeChat();
}

// Tells the club that the player has a new version of the game. Removes his earlier notices first, so that
// only the latest one is in the chat.
void Clubs::SendDevUpdateRequestToServer() {
    // The notices are looked up among the messages to this player, not in the club chat. Without a
    // state nothing is removed, and the new notice is sent all the same.
    std::vector<Message> earlier;
    if (m_myState)
        std::ranges::copy_if(m_myState->messages, std::back_inserter(earlier),
            [](const Message& one) { return one.type == MsgType::DevContentUpdate; });
    if (!earlier.empty()) RemoveMessages(earlier, false);
    SendChatMessage(MsgType::DevContentUpdate, "");
}

// ---- What came to the player --------------------------------------------------------------------

void Clubs::RemoveMessages(const std::vector<Message>& messages, bool handleResult) {
    Protocol::RequestRemoveMessages request;
    sign(request);
    request.messages = idsOf(messages, true);
    Ending ending;
    if (handleResult)
        ending = {.done = Action::SendMessage,
            .said = "Send message succeeded.",
            .failed = Action::SendMessage,
            .failure = "Send message failed."};
    start<RequestRemoveMessagesOperation>(std::move(request), ending);
}

void Clubs::AcceptLives(const std::vector<Message>& messages) {
    Protocol::RequestAcceptLives request;
    sign(request);
    request.lives = idsOf(messages, false);
    // The deed carries the number of messages as text, so accepting three lives gives "3".
    start<RequestAcceptLifeOperation>(std::move(request),
        {.done = Action::AcceptLife,
            .said = "Successfully accept life.",
            .failed = Action::AcceptLifeFail,
            .failure = "Fail accept life.",
            .deed = PlayerActionClub{ClubAction::ReciveLive, "", std::to_string(messages.size())}});
}

void Clubs::AcceptLanterns(const std::vector<Message>& messages) {
    Protocol::RequestAcceptLanterns request;
    sign(request);
    request.lanterns = idsOf(messages, false);
    start<RequestAcceptLanternOperation>(std::move(request),
        {.done = Action::AcceptLanterns,
            .said = "Successfully accept lanterns.",
            .failed = Action::AcceptLanternsFail,
            .failure = "Fail accept lanterns.",
            .deed = PlayerActionClub{ClubAction::ReciveLantern, "", std::to_string(messages.size())}});
}

int Clubs::gifts(MsgType sent) const {
    return m_myState ? static_cast<int>(std::ranges::count(m_myState->messages, sent, &Message::type)) : 0;
}

// ---- What members ask for -----------------------------------------------------------------------

Clubs::CanSendStatus Clubs::GetCanSendStatus(std::size_t idx, MsgType ask, MsgType sent) const {
    using enum CanSendStatus;
    if (!m_myChat || idx >= m_myChat->messages.size() || m_myChat->messages[idx].type != ask) return NotAsked;
    const int asker = m_myChat->messages[idx].player;
    if (asker == m_myUid) return CantSendMyself;
    for (std::size_t i = idx + 1; i < m_myChat->messages.size(); ++i) {
        const Message& later = m_myChat->messages[i];
        if (later.player == m_myUid && later.type == sent && later.msg == std::to_string(asker))
            return AlreadySent;
        if (later.player == asker && later.type == ask) return Irrelevant;  // a newer request takes its place
    }
    return Allow;
}

// Counts requests, not askers, yet an asker adds one at most: his older requests come out as
// AlreadySent or Irrelevant.
int Clubs::asks(MsgType ask, MsgType sent) const {
    int open = 0;
    for (std::size_t i = 0; m_myChat && i < m_myChat->messages.size(); ++i)
        open +=
            GetCanSendStatus(i, ask, sent) == CanSendStatus::Allow && received(i, ask, sent) < mostHelpers;
    return open;
}

// Counts gifts to the asker from anybody, up to his next request. With 7 asking, two gifts to "7",
// 7 asking again and one more gift, the first request has 2 and the second 1.
int Clubs::received(std::size_t idx, MsgType ask, MsgType sent) const {
    if (!m_myChat || idx >= m_myChat->messages.size() || m_myChat->messages[idx].type != ask) return 0;
    const int asker = m_myChat->messages[idx].player;
    int count = 0;
    for (std::size_t i = idx + 1; i < m_myChat->messages.size(); ++i) {
        const Message& later = m_myChat->messages[i];
        if (later.player == asker && later.type == ask) break;
        count += later.type == sent && later.msg == std::to_string(asker);
    }
    return count;
}

}  // namespace Clubs
