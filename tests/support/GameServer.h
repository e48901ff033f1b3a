#pragma once

#include "data/Json.h"
#include "support/TestServer.h"

#include <deque>
#include <map>

// A game server for tests, and for trying things in a running game: it speaks the protocol on loopback and keeps its
// players in memory. Games that are started with its address meet there. Its clock shows what those of games in tests
// do, so that nobody seems to have been away, and no event of the real day gets in.
//
// A kind of request that it doesn't know is a few lines, in the test or in GameServer.cpp:
//
//     server.on("RequestRandomClub", [](GameServer::Player&, const Json& request) {
//         return Json{{"$type", "ReplyClub"}, {"club", R"({"n":"Crabs"})"}};
//     });
class GameServer {
public:
    struct Player {
        int id = 0;
        Json data;  // as uploaded last; null before that
    };
    using Handler = std::function<Json(Player&, const Json& request)>;  // a record, a list of them, or null

    explicit GameServer(int port = 0);

    void on(const std::string& request, Handler handler);
    // Comes with the next answer, to whoever asks.
    void say(Json record);

    // What can go wrong with an answer. Each is used up by one batch, the first one first.
    enum class Fault {
        none,
        status500,
        hang,
        cutOff,
        noJson,
        huge,          // 50 MB
        unknownClass,  // among the others
        noAnswers,     // all is well, but nothing is said to any request
        twice,
        reversed,
        invalidPlayerId,  // in the name of every request
        error,
    };
    void fail(std::initializer_list<Fault> faults);

    [[nodiscard]] std::string url() const { return m_http.url("/"); }
    [[nodiscard]] std::vector<Json> batches() const;          // all that came, with their cookies
    [[nodiscard]] std::vector<std::string> requests() const;  // their classes, in order
    [[nodiscard]] Player player(int id) const;
    void setData(int id, Json data);  // as if it had been uploaded from another device

private:
    TestServer::Reply answer(const TestServer::Request& http);
    Json answersTo(Player& player, const Json& requests, Fault fault);
    Player& playerOf(const Json& batch);
    Json upload(Player& player, const Json& request);
    Json resolve(Player& player, const Json& request);

    mutable std::mutex m_mutex;
    std::map<std::string, Handler> m_handlers;
    std::deque<Fault> m_faults;
    std::vector<Json> m_said, m_batches;
    std::map<int, Player> m_players;
    // Players by installation, and by the proof of where they signed in.
    std::map<std::string, int> m_installs;
    std::map<std::string, int> m_signIns;
    int m_speaksFor = 0;  // whose cookies the answer brings
    std::map<std::string, bool> m_transactions;
    TestServer m_http;
};
