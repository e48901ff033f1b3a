#include "GameServer.h"

#include "base/Log.h"
#include "departments/Players.h"

#include <algorithm>

namespace {

constexpr std::size_t remembered = 2000;  // so many batches are kept

bool isBatch(const Json& batch) {
    const auto isObject = [](const Json& one) { return one.is_object(); };
    return batch.is_object() && batch.value("cookies", Json()).is_object() &&
           batch.value("requests", Json()).is_array() && !batch["requests"].empty() &&
           std::ranges::all_of(batch["requests"], isObject);
}

}  // namespace

std::string classOf(const Json& request) {
    const std::string tag = request.value("$type", "Protocol.RequestBase");
    const std::size_t begin = tag.find('.') + 1;
    return tag.substr(begin, tag.find(',') - begin);
}

Json sentJson(const LoopbackServer::Request& http) {
    try {
        return parseJson(http.body, "request");
    } catch (const DataError&) {
        return {};
    }
}

GameServer::GameServer(Options options) : m_options(std::move(options)) {
    if (!m_options.folder.empty()) std::filesystem::create_directories(m_options.folder);
    keep("clock", m_ahead);
    m_departments = allDepartments(*this);
    m_http = std::make_unique<LoopbackServer>(
        [this](const LoopbackServer::Request& request) { return answer(request); }, false, m_options.port);
}

GameServer::~GameServer() = default;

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
    return {m_batches.begin(), m_batches.end()};
}

std::vector<std::string> GameServer::requests() const {
    std::vector<std::string> names;
    for (const Json& batch : batches())
        for (const Json& request : batch["requests"]) names.push_back(classOf(request));
    return names;
}

GameServer::Player GameServer::player(int id) const { return department<Players>()->at(id); }
void GameServer::setData(int id, Json data) { department<Players>()->at(id).data = std::move(data); }

std::int64_t GameServer::utcMilliseconds() const {
    const std::lock_guard lock(m_mutex);
    return Clock(m_options.realTime ? Clock::Drive::machine : Clock::Drive::byHand).utcMilliseconds() +
           m_ahead;
}

void GameServer::pushOn(Seconds time) {
    const std::lock_guard lock(m_mutex);
    m_ahead += static_cast<std::int64_t>(time * 1000);
    writeKept();
}

// ---- What outlives the server -------------------------------------------------------------------

void GameServer::readKept(
    const std::string& name, const std::function<void(const std::string& text)>& read) const {
    if (m_options.folder.empty()) return;
    const std::optional<std::string> text = readTextFileOrThrow(fileOf(name));
    if (!text) return;
    try {
        read(*text);
    } catch (const DataError& error) {
        logWarning("{}", error.what());
        setAside(fileOf(name));
    }
}

void GameServer::writeKept() {
    if (m_options.folder.empty()) return;
    for (Kept& kept : m_kept)
        if (std::string now = kept.write();
            now != kept.written && replaceFile(fileOf(kept.name), bytesOf(now), Flush::bySystem))
            kept.written = std::move(now);
}

// ---- Answers ------------------------------------------------------------------------------------

LoopbackServer::Reply GameServer::answer(const LoopbackServer::Request& http) {
    // Any page that is open in a browser here can send requests to this machine. The browser then adds whose
    // page it is, which no game does.
    if (!http.header("Origin").empty()) return {.status = 403};
    const std::lock_guard lock(m_mutex);
    if (const auto path = m_paths.find(http.path.substr(0, http.path.find('?'))); path != m_paths.end())
        return path->second(http);
    const Json batch = sentJson(http);
    if (!isBatch(batch)) return {.status = 400};
    m_batches.push_back(batch);
    if (m_batches.size() > remembered) m_batches.pop_front();
    Fault fault = Fault::none;
    if (!m_faults.empty()) {
        fault = m_faults.front();
        m_faults.pop_front();
    }
    if (fault == Fault::status500) return {.status = 500};
    if (fault == Fault::hang) return {.hang = true};
    if (fault == Fault::noJson) return {.body = "<html>Good morning</html>"};
    Player& player = department<Players>()->speaker(batch);
    Json replies = answersTo(player, batch["requests"], fault);
    Json all = {{"cookies", department<Players>()->cookies()}, {"replies", std::move(replies)}};
    if (beforeAnswer) beforeAnswer(all);
    writeKept();
    return {.body = all.dump(), .cutOff = fault == Fault::cutOff, .drops = fault == Fault::dropped};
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
        // Requests for public lists have no signature.
        const bool isPublic = classOf(request).ends_with("sLB") || classOf(request).ends_with("Leaderboard");
        const bool stranger = !isPublic && request.value("playerId", 0) != 0 &&
                              request.value("playerIdSig", "") != Players::signatureOf(request["playerId"]);
        const auto refused = [&](int why) {
            return operation != 0 ? reply("ReplyBase", {{"st", why}}) : Json();
        };
        const auto handler = m_handlers.find(classOf(request));
        Json answer = stranger || fault == Fault::invalidPlayerId ? refused(6)
                      : handler == m_handlers.end()               ? refused(1)
                                                                  : handler->second(player, request);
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
