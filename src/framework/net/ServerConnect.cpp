#include "net/ServerConnect.h"

#include "base/Faults.h"
#include "base/Log.h"
#include "data/Digest.h"
#include "net/protocol/SessionRecords.h"
#include "time/Worker.h"
#include "web/Web.h"

namespace Quorb {

namespace {

constexpr std::size_t largestReply = std::size_t{8} << 20;
constexpr std::size_t mostLogged = 2000;

bool isOfStart(const Protocol::Any<Protocol::RequestBase>& request) {
    return request.as<Protocol::RequestUTC>() || request.as<Protocol::RequestLocation>();
}

}  // namespace

ServerConnect::ServerConnect(
    Web& web, Worker& worker, Routines& routines, const Clock& clock, Options options)
    : m_web(web), m_worker(worker), m_routines(routines), m_clock(clock), m_options(std::move(options)) {}

std::string ServerConnect::clientSignature(std::string_view text) const {
    return toBase64(hmacMd5(bytesOf(m_options.signatureKey), bytesOf(text)));
}

// ---- To the server ------------------------------------------------------------------------------

void ServerConnect::speakOfPlayer(bool may) {
    m_speaksOfPlayer = may;
    if (!may) return;
    for (auto& request : std::exchange(m_held, {})) sendRequest(std::move(request));
}

void ServerConnect::sendRequest(Protocol::Any<Protocol::RequestBase> request) {
    if (!m_speaksOfPlayer && hasServer() && !isOfStart(request)) return m_held.push_back(std::move(request));
    const Seconds due = m_clock.game() + restAfter(m_heard);
    m_due = m_waitingRequest.empty() ? due : std::min(m_due, due);
    if (request->operation == 0) m_heardByWaiting = std::max(m_heardByWaiting, m_heard);
    m_waitingRequest.push_back(std::move(request));
    if (!std::exchange(m_sending, true)) m_routines.start(send(), this);
}

// At a start three or four requests follow from each other.
Seconds ServerConnect::restAfter(int heard) const {
    constexpr int usual = 5;
    constexpr Seconds longest = 60;
    return std::min(m_options.gathers * std::exp2(static_cast<double>(std::max(heard - usual, 0))), longest);
}

void ServerConnect::StartOperation(IOperation& operation) {
    logDebug("New Club Request <{}>  Id<{}> Time<{}>", operation.BaseRequest().className(), operation.Id(),
        m_clock.utcMilliseconds());
    m_operations[operation.Id()] = {operation, m_heard};
    sendRequest(operation.BaseRequest());
}

Routine ServerConnect::send() {
    const std::function<bool()> due = [this] { return m_clock.game() >= m_due; };
    while (!m_waitingRequest.empty()) {
        co_await until(due);
        const int heard = std::exchange(m_heardByWaiting, 0) + 1;
        const Batch batch = takeWaiting();
        if (!batch) continue;
        if (!hasServer()) {
            onRequestFailed(*batch, "There is no game server.");
            continue;
        }
        const std::shared_future<Bytes> body = m_worker.start([batch] { return Protocol::ToBytes(*batch); });
        co_await m_worker.finished(body);
        std::shared_ptr<WebCall> call;
        guarded("request", nullptr, [&] {
            call = m_web.send({.url = m_options.url, .post = body.get(), .largestReply = largestReply});
        });
        if (call) co_await finished(call);
        std::shared_future<Protocol::Reply> reply;
        if (call && call->ok()) {
            reply = m_worker.start([call] { return Protocol::FromBytes(call->body()); });
            co_await m_worker.finished(reply);
        }
        m_heard = heard;
        if (reply.valid()) {
            processResponse(*batch, call->text(), reply);
        } else if (call) {
            logWarning("Request to game server failed with error: {}", call->error());
            if (!call->hasLeft())
                for (const auto& request : batch->requests)
                    if (const auto asked = m_onStayed.find(request.className()); asked != m_onStayed.end())
                        asked->second(request);
            onRequestFailed(*batch, call->error());
        }
        failOperations(*batch, "The server gave no answer to this.");
        m_heard = 0;
    }
    m_sending = false;
}

bool ServerConnect::leaves(const Protocol::Any<Protocol::RequestBase>& request) const {
    bool result = true;
    const auto asked = m_beforeLeaving.find(request.className());
    if (asked != m_beforeLeaving.end()) asked->second(request, result);
    return result;
}

// Returns nothing if none of the waiting requests leaves.
ServerConnect::Batch ServerConnect::takeWaiting() {
    const auto end = m_waitingRequest.begin() +
                     static_cast<std::ptrdiff_t>(std::min(m_waitingRequest.size(), m_options.mostAtOnce));
    std::vector<Protocol::Any<Protocol::RequestBase>> taken(
        std::make_move_iterator(m_waitingRequest.begin()), std::make_move_iterator(end));
    m_waitingRequest.erase(m_waitingRequest.begin(), end);
    if (hasServer()) std::erase_if(taken, [this](const auto& request) { return !leaves(request); });
    if (taken.empty()) return nullptr;

    auto batch = std::make_shared<Protocol::Request>();
    batch->cookies = m_cookies;
    const auto player = m_cookies.find("playerId");
    if (player != m_cookies.end())
        OnPlayerId(player->second);
    else if (!m_options.installId.empty()) {
        Protocol::RequestAuth auth;
        auth.installationId = m_options.installId;
        batch->requests.emplace_back(std::move(auth));
    }
    batch->requests.insert(
        batch->requests.end(), std::make_move_iterator(taken.begin()), std::make_move_iterator(taken.end()));
    return batch;
}

// ---- And back -----------------------------------------------------------------------------------

void ServerConnect::processResponse(
    const Protocol::Request& sent, std::string_view text, const std::shared_future<Protocol::Reply>& read) {
    try {
        const Protocol::Reply& reply = read.get();
        m_cookies = reply.cookies;
        for (const auto& each : reply.replies) processReply(sent, each);
    } catch (const std::exception& error) {
        // JSON isn't quoted, since it may name other players. What else comes was written by a proxy or by a
        // server that is out of order.
        const bool isReply = text.starts_with('{');
        logError("Failed to parse response from server. Reply string: {}\n Error: {}",
            isReply ? "JSON" : Protocol::withoutSignatures(text).substr(0, mostLogged), error.what());
        onRequestFailed(sent, error.what());
    }
}

void ServerConnect::processReply(
    const Protocol::Request& sent, const Protocol::Any<Protocol::ReplyBase>& reply) {
    if (m_operations.contains(reply->operation))
        return endOperation(reply->operation, [&](IOperation& operation) { operation.OnReply(reply); });
    if (const auto* error = reply.as<Protocol::ReplyError>()) {
        logError("Error message from server: {}", error->message.value_or(""));
        return failOperations(sent, "Operation failed because of previous server error");
    }
    const auto handler = m_onReply.find(reply.className());
    if (handler == m_onReply.end())
        return logError("Unknown reply from server: Protocol.{}", reply.className());
    handler->second(reply);
}

void ServerConnect::onRequestFailed(const Protocol::Request& sent, const std::string& error) {
    failOperations(sent, error);
    for (const auto& request : sent.requests) {
        const auto handler =
            request->operation == 0 ? m_onFailure.find(request.className()) : m_onFailure.end();
        if (handler != m_onFailure.end()) handler->second(request);
    }
}

void ServerConnect::failOperations(const Protocol::Request& sent, const std::string& error) {
    for (const auto& request : sent.requests)
        endOperation(request->operation, [&](IOperation& operation) { operation.OnError(error); });
}

// Ends an operation, unless it has ended before or was started again meanwhile.
void ServerConnect::endOperation(Protocol::Long id, const std::function<void(IOperation&)>& how) {
    const auto found = m_operations.find(id);
    if (found == m_operations.end()) return;
    const Filed filed = found->second;
    m_operations.erase(found);
    if (!filed.operation || filed.operation->Id() != id) return;
    const int before = std::exchange(m_heard, filed.heard + 1);
    how(*filed.operation);
    m_heard = before;
}

}  // namespace Quorb
