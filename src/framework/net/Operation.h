#pragma once

#include "base/Ref.h"
#include "net/protocol/Protocol.h"

#include <functional>
#include <memory>

namespace Quorb {

class ServerConnect;

// The ids of operations, from 1 on and never the same again while the program runs.
struct UIDGenerator {
    static Protocol::Long Next();
};

enum class OpState { None, Started, Failed, Succeeded, Cancelled };

// The part of an operation that the server's client uses.
class IOperation : public Tracked {
public:
    [[nodiscard]] Protocol::Long Id() const { return m_request->operation; }
    [[nodiscard]] const Protocol::Any<Protocol::RequestBase>& BaseRequest() const { return m_request; }
    [[nodiscard]] OpState state() const { return m_state; }
    [[nodiscard]] bool IsRunning() const { return m_state == OpState::Started; }

    // The status of the reply, whatever its class.
    [[nodiscard]] Protocol::Status Answer() const { return m_reply->status; }

    void Cancel() { m_state = OpState::Cancelled; }  // the answer may still come, but nobody hears of it

    // An error or a reply ends the operation. Whatever comes after its end is ignored.
    void OnError(const std::string& error);
    void OnReply(const Protocol::Any<Protocol::ReplyBase>& reply);

protected:
    void begin(Protocol::Any<Protocol::RequestBase> request);
    void file(ServerConnect& server);

private:
    virtual void tellError(const std::string& error) = 0;
    virtual void tellReply() = 0;

protected:
    Protocol::Any<Protocol::ReplyBase> m_reply;

private:
    Protocol::Any<Protocol::RequestBase> m_request;
    OpState m_state = OpState::None;
};

// A request to a server whose answer somebody waits for. The caller keeps the operation; once it is
// gone, nobody is called:
//
//     RequestClubOperation m_club;
//     if (!m_club.IsRunning())
//         m_club.Start(server, {.id = 7}, [this](auto&, const std::string& error) { ... },
//             [this](auto&, const ReplyClub* reply) { ... });
//
// An operation that is started again forgets its earlier request.
template <class TRequest, class TReply>
class Operation : public IOperation {
public:
    using ErrorCall = std::function<void(const TRequest&, const std::string& error)>;
    // `reply` is null when the server has sent a reply of another class.
    using ReplyCall = std::function<void(const TRequest&, const TReply* reply)>;

    void Start(ServerConnect& server, TRequest request, ErrorCall onError, ReplyCall onReply) {
        request.operation = UIDGenerator::Next();
        m_onError = std::move(onError);
        m_onReply = std::move(onReply);
        begin(std::move(request));
        file(server);
    }

    [[nodiscard]] const TRequest& Request() const { return *BaseRequest().template as<TRequest>(); }
    [[nodiscard]] const TReply* Reply() const {
        return state() == OpState::Succeeded ? m_reply.as<TReply>() : nullptr;
    }

private:
    // The function is copied before the call, since it may start the operation again or destroy it.
    void tellError(const std::string& error) override {
        const auto request = BaseRequest();
        if (const ErrorCall call = m_onError) call(*request.template as<TRequest>(), error);
    }
    void tellReply() override {
        const auto request = BaseRequest();
        const auto reply = m_reply;
        if (const ReplyCall call = m_onReply)
            call(*request.template as<TRequest>(), reply.template as<TReply>());
    }

    ErrorCall m_onError;
    ReplyCall m_onReply;
};

// Requests of which several may be on their way at once. Ended ones are removed when another one is
// added. All of them are destroyed with their owner.
class OpenOperations {
public:
    template <class Operation>
    Operation& add() {
        std::erase_if(m_operations, [](const auto& one) { return !one->IsRunning(); });
        auto made = std::make_unique<Operation>();
        Operation& kept = *made;
        m_operations.push_back(std::move(made));
        return kept;
    }

private:
    std::vector<std::unique_ptr<IOperation>> m_operations;
};

}  // namespace Quorb
