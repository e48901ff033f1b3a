#pragma once

#include "SqlConnection.h"
#include "TemporaryFolder.h"

#include <atomic>
#include <thread>

// Stands between a client and a database server, and cuts its connections in the middle.
class Cutter {
public:
    explicit Cutter(const DatabaseServer& to);
    ~Cutter();

    [[nodiscard]] const DatabaseServer& server() const { return m_server; }
    // From now on each connection is cut after so many messages of the client; with `never` none is.
    // `lastArrives` says whether the last message still reaches the server; its answer is lost in any case.
    static constexpr int never = 1 << 30;
    void cutAfter(int messages, bool lastArrives = false) {
        m_lastArrives = lastArrives;
        m_messages = messages;
    }

private:
    void pass(int client) const;

    TemporaryFolder m_folder;
    DatabaseServer m_server;
    const std::string m_to;
    int m_listener = -1;
    std::atomic<int> m_messages = never;
    std::atomic<bool> m_lastArrives = false;
    std::jthread m_thread;
};
