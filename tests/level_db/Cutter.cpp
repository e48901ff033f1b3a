/*
 * Relays bytes between local clients and a database server's Unix socket, and breaks a connection
 * off after a set number of reads from its client. The constructor listens on a socket in a
 * temporary folder and starts the thread that accepts; each accepted client is then served by pass
 * in a task of its own. The limits are atomics, because a test sets them while those tasks read
 * them. On destruction, accepting ends first, and then the thread waits for the tasks that are
 * still open.
 */
#include "Cutter.h"

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <future>
#include <vector>

namespace {

sockaddr_un addressOf(const std::string& path) {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // One byte less than the array is copied at most, so a zero from the initialisation still ends
    // the path.
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    return address;
}

// The bytes that have arrived; empty when the other end has closed the connection.
std::vector<char> take(int from) {
    std::vector<char> part(1 << 16);
    // An error gives -1, which becomes 0 here, so a broken connection looks like a closed one.
    part.resize(static_cast<std::size_t>(std::max<ssize_t>(::recv(from, part.data(), part.size(), 0), 0)));
    return part;
}

// False also for an empty part, so that a closed end stops the loop in pass. MSG_NOSIGNAL makes a
// lost receiver an error result; otherwise the signal would end the test program.
bool give(int to, const std::vector<char>& part) {
    for (std::size_t sent = 0; sent < part.size();) {
        const ssize_t now = ::send(to, part.data() + sent, part.size() - sent, MSG_NOSIGNAL);
        if (now <= 0) return false;
        sent += static_cast<std::size_t>(now);
    }
    return !part.empty();
}

}  // namespace

Cutter::Cutter(const DatabaseServer& to) : m_server(to), m_to(to.host) {
    m_server.host = m_folder / "socket";
    m_listener = ::socket(AF_UNIX, SOCK_STREAM, 0);
    const sockaddr_un address = addressOf(m_server.host);
    if (::bind(m_listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        ::listen(m_listener, 8) != 0)
        throw std::runtime_error("nobody can connect to " + m_server.host);
    m_thread = std::jthread([this](const std::stop_token& stop) {
        std::vector<std::future<void>> open;
        while (!stop.stop_requested()) {
            const int client = ::accept(m_listener, nullptr, nullptr);
            // Drops finished tasks only: the destructor of a future from std::async blocks until
            // its task is done.
            std::erase_if(open, [](const std::future<void>& each) {
                return each.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
            });
            if (client >= 0)
                open.push_back(std::async(std::launch::async, [this, client] {
                    pass(client);
                    ::close(client);
                }));
        }
    });
}

Cutter::~Cutter() {
    m_thread.request_stop();
    ::shutdown(m_listener, SHUT_RDWR);  // wakes the thread
    m_thread.join();
    ::close(m_listener);
}

void Cutter::pass(int client) const {
    const int server = ::socket(AF_UNIX, SOCK_STREAM, 0);
    const sockaddr_un address = addressOf(m_to);
    // Read once, so a later cutAfter leaves the limit of an open connection as it was.
    int left = m_messages;
    bool open = ::connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    while (open) {
        std::array<pollfd, 2> ends{pollfd{client, POLLIN, 0}, pollfd{server, POLLIN, 0}};
        ::poll(ends.data(), ends.size(), -1);
        if (ends[1].revents) open = give(client, take(server));
        if (!ends[0].revents || !open) continue;
        const std::vector<char> message = take(client);
        // A message is whatever one read brings. With a limit of 3, two are passed on and the
        // third is the last; limits 0 and 1 both cut at the first.
        if (--left > 0) {
            open = give(server, message);
        } else {
            pollfd answer{server, POLLIN, 0};  // some messages get no answer
            // Gives the server up to 20 ms to act on the message. Its answer is left unread.
            if (m_lastArrives && give(server, message)) ::poll(&answer, 1, 20);
            open = false;
        }
    }
    ::close(server);
}
