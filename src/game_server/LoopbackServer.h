#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

// A small HTTP server on loopback. It keeps connections open for further requests, as servers do.
class LoopbackServer {
public:
    using Headers = std::multimap<std::string, std::string>;
    struct Request {
        std::string method, path, body;
        Headers headers;
        [[nodiscard]] std::string header(std::string_view name) const;  // "" if there is none
    };
    struct Reply {
        int status = 200;
        std::string body = {};
        Headers headers = {};
        bool hang = false;    // never answers
        bool cutOff = false;  // closes after half of the body
        bool drops = false;   // closes the connection without an answer
    };
    using Answer = std::function<Reply(const Request&)>;  // called from other threads, one at a time

    // With `secure` it speaks TLS and shows a certificate that nobody has signed. Port 0 is any that is free.
    explicit LoopbackServer(Answer answer, bool secure = false, int port = 0);
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    [[nodiscard]] std::string url(std::string_view path) const;
    [[nodiscard]] std::string certificate() const;  // of a `secure` one, as PEM

private:
    struct Http;
    std::unique_ptr<Http> m_http;
};
