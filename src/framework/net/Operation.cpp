/*
 * Takes an operation from Started to its end: begin stores the request, file hands it to the
 * server's client, and the first error or reply closes it and calls back.
 */
#include "net/Operation.h"

#include "base/Faults.h"
#include "net/ServerConnect.h"

namespace Quorb {

Protocol::Long UIDGenerator::Next() {
    static Protocol::Long m_id = 0;
    return ++m_id;
}

void IOperation::begin(Protocol::Any<Protocol::RequestBase> request) {
    m_request = std::move(request);
    m_reply = {};
    m_state = OpState::Started;
}

void IOperation::file(ServerConnect& server) { server.StartOperation(*this); }

void IOperation::OnError(const std::string& error) {
    if (!IsRunning()) return;
    // Set before the callback, which may start the operation again; set afterwards, it would
    // overwrite the new Started.
    m_state = OpState::Failed;
    guarded("error callback", &typeid(*this), [&] { tellError(error); });
}

void IOperation::OnReply(const Protocol::Any<Protocol::ReplyBase>& reply) {
    if (!IsRunning()) return;
    m_state = OpState::Succeeded;
    m_reply = reply;
    guarded("reply callback", &typeid(*this), [&] { tellReply(); });
}

}  // namespace Quorb
