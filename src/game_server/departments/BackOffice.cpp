#include "departments/BackOffice.h"

#include "data/Digest.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// The key of a record. A record that comes again has the same key, so it counts once.
std::string keyOf(const Json& event) {
    return fmt::format("{} {} {}", event.at("player_id").get<std::string>(), event.at("event_ts").dump(),
        event.at("event_attribute15_value").dump());
}

// ---- Records as lines ---------------------------------------------------------------------------

struct Told {
    const Json& event;
    [[nodiscard]] std::string operator()(const char* field) const {
        const auto found = event.find(field);
        if (found == event.end() || found->is_null()) return "";
        return found->is_string() ? found->get<std::string>() : found->dump();
    }
    [[nodiscard]] int number(const char* field) const { return event.value(field, 0); }
};

std::string productName(const std::string& id) {
    static const std::map<std::string, std::string> names = {{"1", "gold"}, {"2", "stars"}, {"3", "lives"},
        {"4", "double bombs"}, {"5", "rainbow pearls"}, {"6", "pearls with a mega rocket"}, {"7", "pickaxes"},
        {"10", "triple rockets"}, {"11", "barrels"}, {"15", "keys"}, {"16", "epic relics"},
        {"17", "gold relics"}, {"18", "silver relics"}, {"19", "wooden relics"}, {"46", "endless rockets"},
        {"47", "endless bombs"}, {"48", "endless double bombs"}, {"49", "endless pearls"},
        {"70", "challenge points"}, {"80", "lanterns"}, {"100", "moves"},
        {"104", "minutes of endless lives"}};
    const auto found = names.find(id);
    return found == names.end() ? id : found->second;
}

std::string goalsOf(const Told& event) {
    std::string all;
    for (const int i : {2, 3, 4})
        if (const std::string name = event(fmt::format("attribute_name{}", i).c_str()); !name.empty())
            all += fmt::format(", {} {}", event(fmt::format("attribute_value{}", i).c_str()), name);
    return all;
}

std::string levelOf(const Told& event) {
    return fmt::format("level {} ({}), try {}", event("keyname"), event("keyid"), event("attempt_id"));
}

std::string startOf(const Told& event) {
    const bool begins = event("progress_type") == "3";
    if (event("category_id") == "1")
        return fmt::format("{}: {}, {} {}{}", levelOf(event), begins ? "begins" : "is looked at",
            event("attribute_value1"), event("attribute_name1"), goalsOf(event));
    if (event("category_id") == "2")
        return fmt::format("{} \"{}\": {}, {} stars", event("keyid"), event("keyname"),
            begins ? "its scene begins" : "is offered", event("attribute_value1"));
    return fmt::format(
        "{}: {} {}", event("category_type"), begins ? "begins" : "is offered", event("keyname"));
}

std::string finishOf(const Told& event) {
    static const std::map<std::string, std::string> states = {
        {"1", "won"}, {"2", "lost"}, {"4", "left"}, {"0", "?"}};
    if (event("category_id") == "1") {
        const bool goesOn = event("progress_type") == "7";
        return fmt::format("{}: {}, {} {} left{}, {} gold spent", levelOf(event),
            goesOn ? "more moves are bought" : states.at(event("state")), event("attribute_value1"),
            event("attribute_name1"), goalsOf(event), event("event_attribute11_value"));
    }
    if (event("category_id") == "2")
        return fmt::format("{} \"{}\": done, {} stars, {}% of its lines not tapped", event("keyid"),
            event("keyname"), event("attribute_value1"), event("attribute_value4"));
    return fmt::format("{}: ends {}", event("category_type"), event("keyname"));
}

std::string movementOf(const Told& event) {
    static const std::map<std::string, std::string> actions = {{"1", "comes"}, {"3", "is bought"},
        {"4", "comes with what is bought"}, {"6", "is chosen for the level"}, {"8", "is a reward"},
        {"9", "is filled up"}, {"15", "is paid for with money"}, {"34", "is used"}};
    const auto action = actions.find(event("product_action_id"));
    const int price = event.number("payment_amount_1");
    return fmt::format("{} {} {}{} [{}]", event("product_count"), productName(event("product_id")),
        action == actions.end() ? event("product_action_id") : action->second,
        price == 0 ? "" : fmt::format(" for {} gold", price), event("movement_source_type_name"));
}

std::string actionOf(const Told& event) {
    const int action = event.number("player_action_id");
    if (action == 23)
        return fmt::format("power-ups that went off at once: 1 {}x, 2 {}x, 3 {}x, 4 {}x, more {}x",
            event("attribute_value3"), event("attribute_value4"), event("attribute_value5"),
            event("attribute_value7"), event("attribute_value8"));
    if (action == 24)
        return fmt::format(
            "made and gone off: bombs {}/{}, rockets {}/{}, triple rockets {}/{}, barrels {}/{}",
            event("attribute_value3"), event("attribute_value4"), event("attribute_value7"),
            event("attribute_value8"), event("event_attribute11_value"), event("event_attribute12_value"),
            event("event_attribute13_value"), event("event_attribute14_value"));
    if (event("log_source_id") == "27")
        return fmt::format("quest window closed: {} ms on quests, {} ms on the inventory, {} ms on events",
            event("attribute_value12"), event("attribute_value13"), event("attribute_value14"));
    return fmt::format("{}: {} {}", action, event("attribute_name1"), event("attribute_name2"));
}

std::string detailsOf(const Told& event) {
    const std::string name = event("event_name");
    if (name == "LOGIN")
        return fmt::format("{}, {}, {}, {}", event("device_description"), event("os_version"),
            event("resolution"), event("event_complex_map1"));
    if (name == "PROGRESS_START") return startOf(event);
    if (name == "PROGRESS_FINISH") return finishOf(event);
    if (name == "PRODUCT_MOVEMENTS") return movementOf(event);
    if (name == "PLAYER_ACTION") return actionOf(event);
    if (name == "TRANSACTION_RESULT")
        return fmt::format("{} {} paid for {}", event("deposit_amount"), event("deposit_currency"),
            event("attribute_value6"));
    if (name == "SEND_TRANSACTION") return fmt::format("buys {}", event("offer_id"));
    if (name == "BANK_WINDOW")
        return fmt::format("shop seen for {} s, from {} because of {}", event("attribute_value3"),
            event("player_location"), event("trigger_type"));
    return "";
}

}  // namespace

std::string BackOffice::line(const Json& event) {
    const std::string text = fmt::format("{:<18} {}", event.value("event_name", ""), detailsOf(Told{event}));
    return text.substr(0, text.find_last_not_of(' ') + 1);
}

// ---- Records that arrive ------------------------------------------------------------------------

BackOffice::BackOffice(GameServer& server) : m_server(server) {
    server.serve(
        "/api_v2/postEvents", [this](const LoopbackServer::Request& request) { return take(request); });
}

// A token for tests. Like real ones, it has three parts with a dot between them.
std::string BackOffice::token() {
    return std::string(36, 'a') + "." + std::string(115, 'b') + "." + std::string(43, 'c');
}

bool BackOffice::knowsUs(const LoopbackServer::Request& request) const {
    constexpr std::size_t signatureLength = 24;
    const std::size_t query = request.path.find('?');
    if (query == request.path.npos || request.path.size() < query + 2 + signatureLength) return false;
    const std::size_t end = request.path.size() - signatureLength;
    const std::string asked = url() + request.path.substr(query, end - query);
    std::string signature = toBase64(md5(bytesOf(asked + salt)));
    std::ranges::transform(signature, signature.begin(), [](char c) { return std::toupper(c); });
    return request.method == "POST" && request.path.substr(end) == signature &&
           request.header("Content-type") == "application/json" &&
           request.header("Accept") == "application/json, text/plain, */*" &&
           request.header("authorization") == "Bearer " + token();
}

LoopbackServer::Reply BackOffice::take(const LoopbackServer::Request& request) {
    constexpr std::size_t largestBatch = 20;
    if (!knowsUs(request)) return {.status = 401};
    const Json batch = sentJson(request);
    if (!batch.is_array() || batch.size() > largestBatch) return {.status = 400};
    ++m_batches;
    Fault fault = Fault::none;
    if (!m_faults.empty()) {
        fault = m_faults.front();
        m_faults.pop_front();
    }
    for (const Json& event : batch) {
        if (!m_state.seen.insert(keyOf(event)).second) continue;
        m_state.events.push_back(event);
        onEvent(event);
    }
    std::size_t answers = batch.size();
    if (fault == Fault::halfOfThem) answers /= 2;
    if (fault == Fault::moreThanAsked) answers *= 3;
    if (fault == Fault::noAnswers) answers = 0;
    const Json status = {{"status", fault != Fault::rejects}};
    return {.status = fault == Fault::status500 ? 500 : 200,
        .body = fault == Fault::noJson ? "<html>Good morning</html>"
                                       : Json(std::vector<Json>(answers, status)).dump(),
        .hang = fault == Fault::hang};
}
