#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small HTTP server on loopback, for tests. Each connection takes one request and has a thread of its own.
class TestServer {
public:
    struct Request {
        std::string method, path, head, body;  // `head`: the lines before the body
    };
    struct Reply {
        int status = 200;
        std::string body = {};
        std::string headers = {};  // each with its "\r\n"
        bool hang = false;         // never answers
        bool cutOff = false;       // closes after half of the body
    };
    using Answer = std::function<Reply(const Request&)>;  // called from other threads, one at a time

    // With `secure` it speaks TLS and shows a certificate that nobody has signed. Port 0 is any that is free.
    explicit TestServer(Answer answer, bool secure = false, int port = 0);
    ~TestServer();
    TestServer(const TestServer&) = delete;
    TestServer& operator=(const TestServer&) = delete;

    [[nodiscard]] std::string url(std::string_view path) const;

private:
    struct Security;
    void listen();
    void serve(int connection);

    Answer m_answer;
    std::unique_ptr<Security> m_security;
    int m_socket = -1;
    int m_port = 0;
    std::atomic<bool> m_closing = false;
    std::mutex m_answering;
    std::vector<std::thread> m_connections;
    std::thread m_listener;
};
