#include "web/Web.h"

#include "base/Faults.h"

#include <algorithm>
#include <chrono>

#include <curl/curl.h>

namespace {

Seconds realNow() {
    return std::chrono::duration<Seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

float WebCall::percent() const {
    if (ok()) return 100;
    return total_ > 0
               ? static_cast<float>(100.0 * static_cast<double>(received_) / static_cast<double>(total_))
               : 0;
}

void WebCall::cancel() { cancel_ = running(); }

Wait finished(std::shared_ptr<const WebCall> call) {
    return until([call = std::move(call)] { return !call->running(); });
}

struct Web::Engine {
    Engine() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
    }
    ~Engine() {
        curl_multi_cleanup(multi);
        curl_global_cleanup();
    }
    CURLM* multi;
};

struct Web::Transfer {
    std::shared_ptr<WebCall> call;
    WebRequest request;
    std::size_t largestReply;
    Seconds waited = 0;  // by frames of the hand-driven clock
    std::optional<CURLcode> result = {};
    CURL* curl = nullptr;
    curl_slist* headers = nullptr;
    // While it is part of it; a handler may destroy the Web that called it.
    std::shared_ptr<Engine> engine = {};
    char why[CURL_ERROR_SIZE] = {};

    ~Transfer() {
        if (engine) curl_multi_remove_handle(engine->multi, curl);
        curl_easy_cleanup(curl);
        curl_slist_free_all(headers);
    }

    static std::size_t take(char* data, std::size_t, std::size_t size, void* user) {
        auto& self = *static_cast<Transfer*>(user);
        Bytes& body = self.call->body_;
        if (size > self.largestReply - body.size()) return 0;  // curl then ends the transfer
        const bool taken = guarded("web reply", nullptr, [&] { body.insert(body.end(), data, data + size); });
        return taken ? size : 0;  // no exception may pass through curl
    }
    static int progress(void* user, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t) {
        WebCall& call = *static_cast<Transfer*>(user)->call;
        call.total_ = total;
        call.received_ = received;
        return 0;
    }
    void begin(std::shared_ptr<Engine> on, const WebLimits& limits);
    void end();
};

void Web::Transfer::begin(std::shared_ptr<Engine> on, const WebLimits& limits) {
    curl = curl_easy_init();
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(limits.connect * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(limits.stall)));
    set(CURLOPT_ERRORBUFFER, why);
    set(CURLOPT_WRITEFUNCTION, &Transfer::take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &Transfer::progress);
    set(CURLOPT_XFERINFODATA, this);
    if (request.post) {
        set(CURLOPT_POST, 1L);
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.post->size()));
        set(CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(request.post->data()));
        // A server that doesn't know this header costs a second otherwise.
        headers = curl_slist_append(headers, "Expect:");
    }
    for (const WebHeader& header : request.headers)
        headers = curl_slist_append(
            headers, (header.name + (header.value.empty() ? ";" : ": " + header.value)).c_str());
    set(CURLOPT_HTTPHEADER, headers);
    if (curl_multi_add_handle(on->multi, curl) == CURLM_OK)
        engine = std::move(on);
    else
        result = CURLE_FAILED_INIT;
}

void Web::Transfer::end() {
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    call->status_ = static_cast<int>(status);
    if (call->cancel_) {
        call->state_ = WebState::cancelled;
        call->error_ = "cancelled";
    } else if (*result != CURLE_OK) {
        call->state_ = WebState::failed;
        call->error_ = why[0] ? why : curl_easy_strerror(*result);
    } else if (status < 200 || status > 299) {
        call->state_ = WebState::failed;
        call->error_ = fmt::format("status {}", status);
    } else {
        call->state_ = WebState::done;
    }
}

Web::Web(const Clock& clock, WebLimits limits) : clock_(clock), limits_(limits), engine_(new Engine) {}
Web::~Web() { transfers_.clear(); }

std::shared_ptr<WebCall> Web::send(WebRequest request) {
    auto transfer = std::make_unique<Transfer>();
    transfer->call = std::make_shared<WebCall>();
    transfer->request = std::move(request);
    transfer->largestReply = limits_.largestReply;
    transfer->begin(engine_, limits_);
    transfers_.push_back(std::move(transfer));
    return transfers_.back()->call;
}

std::size_t Web::open() const { return transfers_.size(); }

void Web::update() {
    if (transfers_.empty()) return;
    move();
    if (clock_.byHand()) waitByHand();

    // Handlers may send new requests, so whoever has ended leaves the list first.
    std::vector<std::unique_ptr<Transfer>> over;
    for (std::unique_ptr<Transfer>& transfer : transfers_)
        if (transfer->result || transfer->call->cancel_) over.push_back(std::move(transfer));
    std::erase(transfers_, nullptr);
    for (const std::unique_ptr<Transfer>& transfer : over) {
        transfer->end();
        transfer->call->ended(*transfer->call);
    }
}

void Web::move() {
    int running = 0, left = 0;
    curl_multi_perform(engine_->multi, &running);
    while (const CURLMsg* message = curl_multi_info_read(engine_->multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        const auto ended = std::ranges::find(transfers_, message->easy_handle, &Transfer::curl);
        if (ended != transfers_.end()) (*ended)->result = message->data.result;
    }
}

void Web::waitByHand() {
    const auto worthWaiting = [this](const std::unique_ptr<Transfer>& transfer) {
        return !transfer->result && !transfer->call->cancel_ && transfer->waited < limits_.waitByHand;
    };
    while (std::ranges::any_of(transfers_, worthWaiting)) {
        const Seconds before = realNow();
        curl_multi_poll(engine_->multi, nullptr, 0, 20, nullptr);
        move();
        for (const std::unique_ptr<Transfer>& transfer : transfers_) transfer->waited += realNow() - before;
    }
}
