#include "support/GameServer.h"

#include "data/Digest.h"
#include "time/Clock.h"

namespace {

std::string signatureOf(int id) { return toBase64(md5(bytesOf("player " + std::to_string(id)))); }

std::string classOf(const Json& request) {
    const std::string tag = request.value("$type", "Protocol.RequestBase");
    const std::size_t begin = tag.find('.') + 1;
    return tag.substr(begin, tag.find(',') - begin);
}

// How far a copy of a player's state has got.
std::pair<int, int> progress(const Json& data) {
    const Json values = data.is_object() ? data.value("whiteBoard", Json::object()) : Json::object();
    return {values.value("CURRENT_LEVEL", 0), values.value("LAST_COMPLETED_QUEST_ID", 0)};
}

Json reply(const char* type, Json members = Json::object()) {
    Json record = {{"$type", type}};
    record.update(members);
    return record;
}

}  // namespace

GameServer::GameServer(int port)
    : m_http([this](const TestServer::Request& request) { return answer(request); }, false, port) {
    const Json done = reply("ReplyBase");
    const auto always = [](Json record) { return [record](Player&, const Json&) { return record; }; };
    m_handlers = {
        {"RequestAuth", always(nullptr)},  // has its answer in the cookies
        {"RequestUTC",
            always(reply("ReplyUTC", {{"UTCnowMs", Clock(Clock::Drive::byHand).utcMilliseconds()}}))},
        {"RequestLocation", always(reply("ReplyLocation", {{"europe", true}}))},
        {"RequestLBSchedule", always(reply("ReplyLeaderboardsSchedule"))},
        {"RequestDeposits", always(reply("ReplyDeposits", {{"deposits", Json::array()}}))},
        {"RequestDisconnectAccount", always(done)},
        {"RequestDoc", always(reply("ReplyDoc", {{"same", true}}))},
        {"RequestSetGameData",
            [this](Player& player, const Json& request) { return upload(player, request); }},
        {"RequestResolveGameDataConflict",
            [this](Player& player, const Json& request) { return resolve(player, request); }},
        {"RequestUid",
            [](Player& player, const Json&) {
                return reply("ReplyUid", {{"uid", player.id}, {"sig", signatureOf(player.id)}});
            }},
        {"RequestReportEvents",
            [](Player&, const Json& request) {
                const Json& events = request["e"];
                if (events.empty()) return Json();
                return reply("ReplyReportEvents",
                    {{"minIdx", events.front().value("x", 0)}, {"maxIdx", events.back().value("x", 0)}});
            }},
        {"RequestReportTransaction",
            [this](Player&, const Json& request) {
                const std::string id = request.value("t", "");
                const int result = std::exchange(m_transactions[id], true) ? 3 : 0;  // granted once
                return reply("ReplyReportTransaction", {{"t", id}, {"result", result}});
            }},
    };
}

void GameServer::on(const std::string& request, Handler handler) {
    const std::lock_guard lock(m_mutex);
    m_handlers[request] = std::move(handler);
}

void GameServer::say(Json record) {
    const std::lock_guard lock(m_mutex);
    m_said.push_back(std::move(record));
}

void GameServer::fail(std::initializer_list<Fault> faults) {
    const std::lock_guard lock(m_mutex);
    m_faults.insert(m_faults.end(), faults);
}

std::vector<Json> GameServer::batches() const {
    const std::lock_guard lock(m_mutex);
    return m_batches;
}

std::vector<std::string> GameServer::requests() const {
    std::vector<std::string> names;
    for (const Json& batch : batches())
        for (const Json& request : batch["requests"]) names.push_back(classOf(request));
    return names;
}

GameServer::Player GameServer::player(int id) const {
    const std::lock_guard lock(m_mutex);
    return m_players.at(id);
}

void GameServer::setData(int id, Json data) {
    const std::lock_guard lock(m_mutex);
    m_players.at(id).data = std::move(data);
}

// ---- Answers -----------------------------------------------------------------------------------------------------

TestServer::Reply GameServer::answer(const TestServer::Request& http) {
    const std::lock_guard lock(m_mutex);
    const Json batch = Json::parse(http.body, nullptr, false);
    if (!batch.is_object() || !batch.contains("requests")) return {.status = 400};
    m_batches.push_back(batch);
    Fault fault = Fault::none;
    if (!m_faults.empty()) fault = m_faults.front(), m_faults.pop_front();
    if (fault == Fault::status500) return {.status = 500};
    if (fault == Fault::hang) return {.hang = true};
    if (fault == Fault::noJson) return {.body = "<html>Good morning</html>"};
    Player& player = playerOf(batch);
    m_speaksFor = player.id;
    Json replies = answersTo(player, batch["requests"], fault);
    const Json all = {
        {"cookies", {{"playerId", std::to_string(m_speaksFor)}, {"playerIdSig", signatureOf(m_speaksFor)}}},
        {"replies", std::move(replies)}};
    return {.body = all.dump(), .cutOff = fault == Fault::cutOff};
}

Json GameServer::answersTo(Player& player, const Json& requests, Fault fault) {
    Json all = Json::array();
    const auto add = [&](Json record, std::int64_t operation) {
        if (operation != 0) record["op"] = operation;
        all.push_back(std::move(record));
    };
    if (fault == Fault::error) add(reply("ReplyError", {{"message", "out of order"}}), 0);
    for (const Json& request : requests) {
        const auto operation = request.value("on", std::int64_t{0});
        const bool isPublic = classOf(request) == "RequestPlayersLB";  // anyone may see who is best
        const bool stranger = !isPublic && request.contains("playerId") &&
                              request.value("playerIdSig", "") != signatureOf(request["playerId"]);
        const auto handler = m_handlers.find(classOf(request));
        Json answer = handler != m_handlers.end() ? handler->second(player, request)
                      : operation != 0            ? reply("ReplyBase", {{"st", 1}})
                                                  : Json();
        if ((stranger || fault == Fault::invalidPlayerId) && answer.is_object())
            answer = reply(answer["$type"].get<std::string>().c_str(), {{"st", 6}});
        if (fault == Fault::noAnswers || answer.is_null()) continue;
        if (!answer.is_array()) answer = Json::array({std::move(answer)});
        for (Json& record : answer) add(record, operation);
    }
    for (Json& record : m_said) all.push_back(std::move(record));
    m_said.clear();
    if (fault == Fault::unknownClass) add(reply("ReplyFromTheFuture"), 0);
    if (fault == Fault::huge) add(reply("ReplyError", {{"message", std::string(50 << 20, 'x')}}), 0);
    if (fault == Fault::twice)
        for (std::size_t i = 0, once = all.size(); i < once; ++i) all.push_back(Json(all[i]));
    if (fault == Fault::reversed) std::reverse(all.begin(), all.end());
    return all;
}

// ---- Players and their copies ------------------------------------------------------------------------------------

GameServer::Player& GameServer::playerOf(const Json& batch) {
    const Json& first = batch["requests"][0];
    int id = std::atoi(batch["cookies"].value("playerId", "0").c_str());
    if (classOf(first) == "RequestAuth") {
        int& known = m_installs[first.value("installationId", "")];
        if (known == 0) known = 1000 + static_cast<int>(m_installs.size());
        id = known;
    }
    m_players[id].id = id;
    return m_players[id];
}

// Somebody who has signed in is the same player on every device. Their copy is not replaced by one that has not got as far:
// the player has to say so, and from then on this device speaks for the one who has signed in.
Json GameServer::upload(Player& player, const Json& request) {
    int owner = player.id;
    for (const char* proof : {"facebookToken", "googlePlayAuth"})
        if (request.contains(proof)) owner = m_signIns.try_emplace(request[proof], player.id).first->second;
    const Json data = request.value("data", Json());
    const Player& kept = m_players[owner];
    if (progress(kept.data) > progress(data))
        return reply("ReplySetGameDataConflict", {{"data", kept.data}, {"playerId2", std::to_string(owner)},
                                                     {"playerId2Sig", signatureOf(owner)}});
    m_players[owner].data = data;
    return {};
}

Json GameServer::resolve(Player& player, const Json& request) {
    const int other = std::atoi(request.value("playerId2", "0").c_str());
    if (request.value("playerId2Sig", "") != signatureOf(other)) return {};
    if (request.value("keepLocal", false)) m_players[other].data = request.value("data", Json());
    for (auto& [installation, id] : m_installs)
        if (id == player.id) id = other;
    m_speaksFor = other;
    return {};
}
