#pragma once

#include "LoopbackServer.h"
#include "data/Json.h"
#include "data/Record.h"
#include "files/Files.h"
#include "time/Clock.h"

#include <deque>
#include <mutex>
#include <typeindex>

class Department;

// A game server for tests, and for trying things in a running game: it speaks the protocol on loopback, and
// games that are started with its address meet there. Its answers come from departments, one for players, one
// for purchases, and so on; Department.h says how to add one.
//
// A test may answer a request itself, instead of the departments:
//
//     server.on("RequestRandomClub", [](GameServer::Player&, const Json& request) {
//         return Json{{"$type", "ReplyClub"}, {"club", R"({"n":"Crabs"})"}};
//     });
class GameServer {
public:
    struct Player {
        int id = 0;
        Json data = {};  // as uploaded last; null before that
        RECORD(Player, id, data)
    };
    // Returns a record, a list of records, or null for no answer.
    using Handler = std::function<Json(Player&, const Json& request)>;

    struct Options {
        int port = 0;  // 0: any free port
        // The folder in which the server keeps its data. Without one it forgets everything at its end.
        Path folder = {};
        // If false, the clock stands still at the time at which games in tests begin. So no player
        // seems to have been away, and no event of the real day runs.
        bool realTime = false;
    };
    GameServer() : GameServer(Options()) {}
    explicit GameServer(Options options);
    ~GameServer();

    void on(const std::string& request, Handler handler);
    // Adds a record to the next answer, whichever game gets it.
    void say(Json record);
    // Answers at a path of its own, for services that speak another protocol than the game's.
    using HttpAnswer = std::function<LoopbackServer::Reply(const LoopbackServer::Request&)>;
    void serve(const std::string& path, HttpAnswer answer) { m_paths[path] = std::move(answer); }

    // Faults that an answer can have. Each batch uses up one fault, in the order given.
    enum class Fault {
        none,
        status500,
        hang,
        cutOff,
        dropped,  // does all that was asked, but closes the connection instead of answering
        noJson,
        huge,          // an answer of 50 MB
        unknownClass,  // among the others, a reply of a class that games don't know
        noAnswers,     // valid, but without a reply to any request
        twice,
        reversed,
        invalidPlayerId,  // every request is refused for this reason
        error,
    };
    void fail(std::initializer_list<Fault> faults);
    std::function<void(Json& answer)> beforeAnswer;  // may change every answer

    [[nodiscard]] std::string url() const { return m_http->url("/"); }
    [[nodiscard]] std::vector<Json> batches() const;          // the latest batches, with their cookies
    [[nodiscard]] std::vector<std::string> requests() const;  // the requests' classes, in order
    [[nodiscard]] Player player(int id) const;
    void setData(int id, Json data);  // as if it had been uploaded from another device

    [[nodiscard]] std::int64_t utcMilliseconds() const;
    void pushOn(Seconds time);  // moves the server's clock ahead, for everybody

    // Access to a department. The server answers nobody while the result lives: use it within one statement.
    template <class T>
    class Held {
    public:
        Held(std::recursive_mutex& mutex, T& department) : m_lock(mutex), m_department(department) {}
        T* operator->() const { return &m_department; }

    private:
        std::unique_lock<std::recursive_mutex> m_lock;
        T& m_department;
    };
    template <class T>
    [[nodiscard]] Held<T> department() const {
        return {m_mutex, static_cast<T&>(*m_departments.at(typeid(T)))};
    }

    // Lets a department's value outlive the server. It is read at once, and written after each batch that has
    // changed it; a damaged file is set aside. `value` can be a record, or anything else that can be written
    // as JSON.
    template <class T>
    void keep(const std::string& name, T& value) {
        Kept kept{name, {}, [&value] { return writeRecord(value); }};
        readKept(name, [&](const std::string& text) { value = readRecord<T>(text, name); });
        kept.written = kept.write();
        m_kept.push_back(std::move(kept));
    }

private:
    struct Kept {
        std::string name, written;
        std::function<std::string()> write;
    };
    [[nodiscard]] Path fileOf(const std::string& name) const { return m_options.folder / (name + ".json"); }
    void readKept(const std::string& name, const std::function<void(const std::string& text)>& read) const;
    void writeKept();
    LoopbackServer::Reply answer(const LoopbackServer::Request& http);
    Json answersTo(Player& player, const Json& requests, Fault fault);

    Options m_options;
    mutable std::recursive_mutex m_mutex;
    std::map<std::string, Handler> m_handlers;
    std::map<std::string, HttpAnswer> m_paths;
    std::deque<Fault> m_faults;
    std::vector<Json> m_said;
    std::deque<Json> m_batches;
    std::int64_t m_ahead = 0;  // how far the clock was pushed on, in milliseconds
    std::vector<Kept> m_kept;
    std::map<std::type_index, std::unique_ptr<Department>> m_departments;
    std::unique_ptr<LoopbackServer> m_http;
};

// ---- What departments write ---------------------------------------------------------------------

inline Json reply(const char* type, Json members = Json::object()) {
    Json record = {{"$type", type}};
    record.update(members);
    return record;
}
std::string classOf(const Json& request);
Json sentJson(const LoopbackServer::Request& http);  // null if the body is no JSON
