#include "LoopbackServer.h"

#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

namespace {

using namespace std::chrono_literals;

constexpr const char* loopback = "127.0.0.1";
constexpr std::size_t atOnce = 32;  // so many connections are served at once; one that hangs keeps its thread

// A server that speaks TLS with a certificate that nobody has signed.
std::unique_ptr<httplib::Server> secureServer() {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(
        name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    return std::make_unique<httplib::SSLServer>(certificate.get(), key.get());
}

// Closes the connection of a request. The library doesn't give access to the socket, so it is found by its
// two ports.
void closeConnection(const httplib::Request& request) {
    const auto portOf = [](int socket, auto ask) {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        return ask(socket, reinterpret_cast<sockaddr*>(&address), &size) == 0 ? ntohs(address.sin_port) : -1;
    };
    for (const auto& each : std::filesystem::directory_iterator("/proc/self/fd")) {
        const int socket = std::stoi(each.path().filename());
        if (portOf(socket, getsockname) == request.local_port &&
            portOf(socket, getpeername) == request.remote_port)
            shutdown(socket, SHUT_RDWR);
    }
}

}  // namespace

struct LoopbackServer::Http {
    Http(Answer toAnswer, bool isSecure, int wanted)
        : answer(std::move(toAnswer)),
          secure(isSecure),
          server(secure ? secureServer() : std::make_unique<httplib::Server>()) {
        const auto take = [this](const httplib::Request& request, httplib::Response& response) {
            respond(request, request.body, response);
        };
        server->Get(".*", take);
        server->Post(".*", [this](const httplib::Request& request, httplib::Response& response,
                               const httplib::ContentReader& read) {
            std::string body;  // as it came, whatever its content type
            read([&](const char* part, std::size_t size) {
                body.append(part, size);
                return true;
            });
            respond(request, std::move(body), response);
        });
        server->new_task_queue = [] { return new httplib::ThreadPool(atOnce); };
        server->set_keep_alive_max_count(1000);
        server->set_keep_alive_timeout(1);
        server->set_socket_options([](int socket) {
            // Allows using the port of a server that has just ended, but not that of a running one.
            const int again = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
        });
        port = wanted == 0                              ? server->bind_to_any_port(loopback)
               : server->bind_to_port(loopback, wanted) ? wanted
                                                        : -1;
        if (port < 0) throw std::runtime_error(fmt::format("the server can't listen at port {}", wanted));
        listener = std::thread([this] { server->listen_after_bind(); });
        // The server can only be stopped once it runs.
        while (!server->is_running()) std::this_thread::sleep_for(1ms);
    }
    ~Http() {
        closing = true;
        server->stop();
        listener.join();
    }

    void respond(const httplib::Request& request, std::string body, httplib::Response& response) {
        const Reply reply = [&] {
            const std::lock_guard lock(answering);
            return answer({request.method, request.target, std::move(body),
                {request.headers.begin(), request.headers.end()}});
        }();
        if (reply.drops) return closeConnection(request);
        while (reply.hang && !closing) std::this_thread::sleep_for(20ms);
        response.status = reply.status;
        for (const auto& [name, value] : reply.headers) response.set_header(name, value);
        if (reply.cutOff)
            response.set_content_provider(reply.body.size(), "text/plain",
                [half = reply.body.substr(0, reply.body.size() / 2)](std::size_t at, std::size_t,
                    httplib::DataSink& out) { return at == 0 && out.write(half.data(), half.size()); });
        else
            response.set_content(reply.body, "text/plain");
    }

    Answer answer;
    bool secure;
    std::unique_ptr<httplib::Server> server;
    int port = 0;
    std::atomic<bool> closing = false;
    std::mutex answering;
    std::thread listener;
};

LoopbackServer::LoopbackServer(Answer answer, bool secure, int port)
    : m_http(std::make_unique<Http>(std::move(answer), secure, port)) {}

LoopbackServer::~LoopbackServer() = default;

std::string LoopbackServer::Request::header(std::string_view name) const {
    for (const auto& [each, value] : headers)
        if (std::ranges::equal(each, name, [](char a, char b) { return std::tolower(a) == std::tolower(b); }))
            return value;
    return {};
}

std::string LoopbackServer::url(std::string_view path) const {
    return fmt::format("{}://localhost:{}{}", m_http->secure ? "https" : "http", m_http->port, path);
}

std::string LoopbackServer::certificate() const {
    const auto& server = static_cast<httplib::SSLServer&>(*m_http->server);
    const std::unique_ptr<BIO, decltype(&BIO_free)> text(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_X509(text.get(), SSL_CTX_get0_certificate(server.ssl_context()));
    char* data = nullptr;
    const long size = BIO_get_mem_data(text.get(), &data);
    return {data, static_cast<std::size_t>(size)};
}
