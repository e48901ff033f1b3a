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

TestServer::TestServer(Answer answer, bool secure) : answer_(std::move(answer)) {
    if (secure) security_ = std::make_unique<Security>();
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(socket_, 64) != 0 ||
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("the test server can't listen");
    port_ = ntohs(address.sin_port);
    listener_ = std::thread([this] { listen(); });
}

TestServer::~TestServer() {
    closing_ = true;
    listener_.join();
    for (std::thread& connection : connections_) connection.join();
    close(socket_);
}

std::string TestServer::url(std::string_view path) const {
    return fmt::format("{}://localhost:{}{}", security_ ? "https" : "http", port_, path);
}

void TestServer::listen() {
    while (!closing_)
        if (readable(socket_))
            if (const int connection = accept(socket_, nullptr, nullptr); connection >= 0)
                connections_.emplace_back([this, connection] {
                    serve(connection);
                    close(connection);
                });
}

void TestServer::serve(int connection) {
    if (security_) {  // nobody who checks certificates gets further than this
        SSL* tls = SSL_new(security_->context);
        SSL_set_fd(tls, connection);
        SSL_accept(tls);
        SSL_free(tls);
        return;
    }
    std::string got;
    std::size_t headEnd = got.npos;
    while (headEnd == got.npos || got.size() < headEnd + 4 + bodySize(got.substr(0, headEnd))) {
        while (!readable(connection))
            if (closing_) return;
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
        const std::lock_guard lock(answering_);
        return answer_(request);
    }();
    while (reply.hang && !closing_) usleep(pollMilliseconds * 1000);
    std::string out = fmt::format("HTTP/1.1 {} x\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n",
        reply.status, reply.body.size(), reply.headers);
    out += reply.cutOff ? reply.body.substr(0, reply.body.size() / 2) : reply.body;
    for (std::size_t at = 0; at < out.size();) {
        const ssize_t sent = send(connection, out.data() + at, out.size() - at, MSG_NOSIGNAL);
        if (sent <= 0) return;
        at += static_cast<std::size_t>(sent);
    }
}
