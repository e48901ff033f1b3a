#include "departments/Purchases.h"

#include <algorithm>

Purchases::Purchases(GameServer& server) : m_server(server) {
    server.keep("purchases", m_granted);
    server.keep("deposits", m_deposits);
    server.on("RequestReportTransaction",
        [this](GameServer::Player& player, const Json& request) { return report(player, request); });
    server.on("RequestDeposits", [this](GameServer::Player& player, const Json&) {
        const auto paid = m_deposits.find(player.id);
        return reply(
            "ReplyDeposits", {{"deposits", paid == m_deposits.end() ? Json::array() : paid->second}});
    });
}

Json Purchases::report(const GameServer::Player& buyer, const Json& transaction) {
    constexpr int granted = 0, knownAlready = 3;
    const std::string id = transaction.value("t", "");
    const bool known = std::ranges::find(m_granted, id) != m_granted.end();
    if (!known) {
        m_granted.push_back(id);
        m_deposits[buyer.id].push_back({{"t", m_server.utcMilliseconds()}, {"a", transaction.value("a", 0.0)},
            {"bo", transaction.value("bo", "")}});
    }
    return reply("ReplyReportTransaction", {{"t", id}, {"result", known ? knownAlready : granted}});
}
