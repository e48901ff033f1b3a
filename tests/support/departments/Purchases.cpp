/*
 * Answers each reported transaction by whether its id is new, 0, or in the list already, 3, and
 * adds a new id to the list that the server keeps.
 */
#include "support/departments/Purchases.h"

#include <algorithm>

Purchases::Purchases(GameServer& server) {
    server.keep("purchases", m_granted);
    server.on("RequestReportTransaction", [this](GameServer::Player&, const Json& request) {
        constexpr int granted = 0, knownAlready = 3;
        const std::string id = request.value("t", "");
        const bool known = std::ranges::find(m_granted, id) != m_granted.end();
        if (!known) m_granted.push_back(id);
        return reply("ReplyReportTransaction", {{"t", id}, {"result", known ? knownAlready : granted}});
    });
}
