#include "support/TestServer.h"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr int pollMilliseconds = 20;

bool readable(int socket) {
    pollfd wanted{socket, POLLIN, 0};
    return poll(&wanted, 1, pollMilliseconds) > 0;
}

// The number after "Content-Length:", 0 without one.
std::size_t bodySize(const std::string& head) {
    constexpr std::string_view name = "Content-Length: ";
    std::size_t size = 0;
    if (const std::size_t at = head.find(name); at != head.npos)
        std::from_chars(head.data() + at + name.size(), head.data() + head.size(), size);
    return size;
}

}  // namespace

struct TestServer::Security {
    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();

    Security() {
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(
            name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_sign(certificate, key, EVP_sha256());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
    }
    ~Security() {
        X509_free(certificate);
        EVP_PKEY_free(key);
        SSL_CTX_free(context);
    }
};

TestServer::TestServer(Answer answer, bool secure, int port) : m_answer(std::move(answer)) {
    if (secure) m_security = std::make_unique<Security>();
    m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    const int again = 1;  // the port of a server that has just ended is free
    setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
    socklen_t size = sizeof address;
    if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(m_socket, 64) != 0 ||
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("the test server can't listen");
    m_port = ntohs(address.sin_port);
    m_listener = std::thread([this] { listen(); });
}

TestServer::~TestServer() {
    m_closing = true;
    m_listener.join();
    for (std::thread& connection : m_connections) connection.join();
    close(m_socket);
}

std::string TestServer::url(std::string_view path) const {
    return fmt::format("{}://localhost:{}{}", m_security ? "https" : "http", m_port, path);
}

void TestServer::listen() {
    while (!m_closing)
        if (readable(m_socket))
            if (const int connection = accept(m_socket, nullptr, nullptr); connection >= 0)
                m_connections.emplace_back([this, connection] {
                    serve(connection);
                    close(connection);
                });
}

void TestServer::serve(int connection) {
    if (m_security) {  // nobody who checks certificates gets further than this
        SSL* tls = SSL_new(m_security->context);
        SSL_set_fd(tls, connection);
        SSL_accept(tls);
        SSL_free(tls);
        return;
    }
    std::string got;
    std::size_t headEnd = got.npos;
    while (headEnd == got.npos || got.size() < headEnd + 4 + bodySize(got.substr(0, headEnd))) {
        while (!readable(connection))
            if (m_closing) return;
        char part[16384];
        const ssize_t size = recv(connection, part, sizeof part, 0);
        if (size <= 0) return;
        got.append(part, static_cast<std::size_t>(size));
        headEnd = got.find("\r\n\r\n");
    }
    const std::size_t methodEnd = got.find(' '), pathEnd = got.find(' ', methodEnd + 1);
    const Request request{got.substr(0, methodEnd), got.substr(methodEnd + 1, pathEnd - methodEnd - 1),
        got.substr(0, headEnd + 2), got.substr(headEnd + 4)};
    const Reply reply = [&] {
        const std::lock_guard lock(m_answering);
        return m_answer(request);
    }();
    while (reply.hang && !m_closing) usleep(pollMilliseconds * 1000);
    std::string out = fmt::format("HTTP/1.1 {} x\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n",
        reply.status, reply.body.size(), reply.headers);
    out += reply.cutOff ? reply.body.substr(0, reply.body.size() / 2) : reply.body;
    for (std::size_t at = 0; at < out.size();) {
        const ssize_t sent = send(connection, out.data() + at, out.size() - at, MSG_NOSIGNAL);
        if (sent <= 0) return;
        at += static_cast<std::size_t>(sent);
    }
}
