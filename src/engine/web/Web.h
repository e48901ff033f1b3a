#pragma once

#include "base/Event.h"
#include "data/Bytes.h"
#include "time/Routine.h"

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct WebHeader {
    std::string name, value;
};

struct WebRequest {
    std::string url;            // is sent as it stands
    std::optional<Bytes> post;  // POST when there is a body, also an empty one; else GET
    std::vector<WebHeader> headers = {};
    // The largest reply to this request, if that is less than the limit for all.
    std::size_t largestReply = std::numeric_limits<std::size_t>::max();
};

// How long a server may take, in real time. A request that stalls is an error, never a wait without end.
struct WebLimits {
    Seconds connect = 15;
    Seconds stall = 30;  // without a single byte
    std::size_t largestReply = std::size_t{512} << 20;
    Seconds waitByHand = 2;      // see Web::update
    std::string authority = {};  // a certificate that vouches for servers, for tests
};

enum class WebState { running, done, failed, cancelled };

// A request and its answer. It only changes on the main thread, inside Web::update.
class WebCall : public Tracked {
public:
    [[nodiscard]] WebState state() const { return m_state; }
    [[nodiscard]] bool running() const { return m_state == WebState::running; }
    [[nodiscard]] bool ok() const { return m_state == WebState::done; }

    // The reason why the request has failed; a status outside 2xx counts as a failure, too. Empty if it
    // hasn't failed.
    [[nodiscard]] const std::string& error() const { return m_error; }
    [[nodiscard]] int status() const { return m_status; }  // 0 without an answer
    // Whether the server may have got the request: false if no connection came about.
    [[nodiscard]] bool hasLeft() const { return m_hasLeft; }
    [[nodiscard]] bool notFound() const { return m_status == 404; }
    [[nodiscard]] const Bytes& body() const { return m_body; }  // of a failed request, too
    [[nodiscard]] std::string_view text() const { return textOf(m_body); }
    Bytes takeBody() { return std::move(m_body); }

    [[nodiscard]] std::int64_t received() const { return m_received; }
    [[nodiscard]] std::int64_t total() const { return m_total; }  // 0 until the server has told it
    [[nodiscard]] float percent() const;

    void cancel();  // `ended` comes with the next update

    Event<WebCall&> ended;  // once, however it ends

private:
    friend class Web;
    WebState m_state = WebState::running;
    bool m_cancel = false, m_hasLeft = false;
    std::string m_error;
    int m_status = 0;
    Bytes m_body;
    std::int64_t m_received = 0, m_total = 0;
};

// Sends HTTP requests, many at once, without ever holding up a frame. Certificates are always checked.
//
//     std::shared_ptr<WebCall> reply = web.get("https://...");
//     co_await finished(reply);
//     if (reply->ok()) use(reply->text());
//
// A request goes on even if nobody holds its WebCall any more; handlers of `ended` are still called.
class Web {
public:
    explicit Web(const Clock& clock, WebLimits limits = {});
    ~Web();  // drops running requests silently

    std::shared_ptr<WebCall> send(WebRequest request);
    std::shared_ptr<WebCall> get(std::string url) { return send({std::move(url), {}}); }
    std::shared_ptr<WebCall> post(std::string url, Bytes body) {
        return send({std::move(url), std::move(body)});
    }

    [[nodiscard]] std::size_t open() const;

    // Called once a frame. On a clock that is turned by hand it first waits for the open requests, for each
    // one up to `waitByHand` in all. So what happens in a frame doesn't depend on how fast the machine is.
    void update();

private:
    struct Transfer;
    struct Engine;
    void waitByHand();
    void move();  // receives data, and marks finished transfers

    const Clock& m_clock;
    WebLimits m_limits;
    std::shared_ptr<Engine> m_engine;
    std::vector<std::unique_ptr<Transfer>> m_transfers;
};

// Lets a routine wait until the request has ended.
Wait finished(std::shared_ptr<const WebCall> call);
