/*
 * Collects records as text in memory, lets the worker write them to a file, and posts them in
 * batches. Each frame takes at most one step, and only when the worker is idle: post a finished
 * batch, handle a reply, make the next batch, or save new records. Records leave the file after a
 * reply has answered for them, so a failed request needs no repair: a later batch picks them up
 * again.
 */
#include "reports/BOClient.h"

#include "Engine.h"
#include "base/Log.h"
#include "base/Random.h"
#include "data/Digest.h"
#include "data/Record.h"
#include "player/VantrelPrefs.h"
#include "reports/BOEvents.h"
#include "time/Worker.h"
#include "web/Web.h"

namespace {

// In seconds: the first record after a quiet time waits 3 for others to join its batch, and a
// record stays in memory for about 5 before it is saved.
constexpr Seconds m_waitBeforeSendSec = 3, m_waitBeforeSaveSec = 5;
// After an error nothing is sent for 60 seconds. A device without a connection is asked again
// after 20.
constexpr Seconds m_retryResendSec = 60, m_retryCheckConnectionSec = 20;
constexpr std::string_view BO_TAG = "BO:OB";

// The record as the log may show it: without anybody's name and address.
std::string_view readable(const Bytes& record) {
    // The quotes make it match the event name as it stands in the JSON text. A match hides the
    // whole record.
    const std::string_view text = textOf(record);
    return text.find("\"USER_PROFILE\"") == text.npos ? text : "a profile";
}

// One entry of the reply. Entries belong to the records of the batch by their position.
struct EventStatus {
    bool status = false;
    RECORD(EventStatus, status)
};

}  // namespace

void BOClient::Init(Engine& engine, VantrelPrefs& prefs) {
    m_engine = &engine;
    m_prefs = &prefs;
    m_url = engine.settings.server("backOffice");
    // Without an address m_store stays null, so whatever uses it has to ask hasServer() first.
    if (!hasServer()) return;
    m_store = std::make_shared<BOStore>(engine.writable / "bo.log");
    work([](BOStore& store) { store.add({}); });  // only opens the file
}

// ---- Keeping ------------------------------------------------------------------------------------

void BOClient::processReport(const BOBaseEvent& boEvent) {
    if (!hasServer()) return;
    const std::string text = boEvent.ToJson();
    // The time counts from the oldest unsaved record. Records at 10 s and 13 s are both due at 15
    // s.
    if (m_news.empty()) m_saveAfter = m_engine->clock.real() + m_waitBeforeSaveSec;
    m_news.emplace_back(text.begin(), text.end());
}

void BOClient::work(std::function<void(BOStore&)> what) {
    // The task shares the store and doesn't hold the client. Tasks run in order, so when the
    // newest one is done, the earlier ones are, too.
    m_work = m_engine->worker.start([store = m_store, what = std::move(what)] { what(*store); });
}

// The number of the last record is saved before the record itself.
void BOClient::write() {
    // If the program dies between the two steps, a number is skipped. The other order could give
    // one number to two records.
    work([saveNumber = m_prefs->saving(), news = std::exchange(m_news, {})](BOStore& store) {
        for (const Bytes& each : news) logDebug("{}{}", BO_TAG, readable(each));
        saveNumber();
        store.add(news);
    });
}

void BOClient::closeReportsFile() {
    if (!hasServer()) return;
    m_work.wait();
    if (!m_news.empty()) write();
    // close() runs on this thread, and write() may just have given the worker a new task for the
    // store.
    m_work.wait();
    m_store->close();
}

void BOClient::applicationPaused(bool paused) {
    m_isPaused = paused;
    if (paused) closeReportsFile();
    appPauseHandler(paused);
}

// ---- Sending ------------------------------------------------------------------------------------

void BOClient::frame() {
    // Until the task is done, the store and the batch belong to the worker.
    if (!hasServer() || !m_engine->worker.hasFinished(m_work)) return;
    tellFaults();
    if (m_batch && !m_www) return post();
    if (m_www && !m_www->running()) return processReply(*std::exchange(m_www, nullptr));
    if (maySend()) return prepareBatch();
    if (!m_news.empty() && m_engine->clock.real() >= m_saveAfter) write();
}

bool BOClient::maySend() {
    if (!m_sends || m_isPaused || m_batch) return false;
    const Seconds now = m_engine->clock.real();
    // Records in the file and in memory count together. While there are none, m_sendAfter moves
    // along with the clock: if the last empty frame was at 50 s, a single record goes out from 53
    // s on, but a full batch goes at once.
    const int kept = m_store->count(), all = kept + static_cast<int>(m_news.size());
    // Records that an earlier run has left are sent at once.
    if (all == 0 || (kept == 0 && m_sendAfter == 0)) m_sendAfter = now + m_waitBeforeSendSec;
    if (all == 0 || now < m_dontSendBefore) return false;
    if (all < BOStore::m_batchSize && now < m_sendAfter) return false;
    if (m_engine->device.online()) return true;
    m_dontSendBefore = now + m_retryCheckConnectionSec;
    return false;
}

void BOClient::prepareBatch() {
    m_batch = std::make_shared<BOStore::Batch>();
    // This task comes before the one below, so the new records are in the store when nextBatch()
    // looks.
    if (!m_news.empty()) write();
    const auto number = static_cast<unsigned>(LooseRandom().range(0, 100'000));
    work([batch = m_batch, url = m_url, number, salt = m_engine->settings.key("backOfficeSalt")](
             BOStore& store) {
        *batch = store.nextBatch();
        batch->url = signedUrl(url, salt, number);
    });
}

std::string BOClient::signedUrl(std::string_view url, std::string_view salt, unsigned number) {
    const std::string asked = fmt::format("{}?{:X}", url, number);
    std::string signature = toBase64(md5(bytesOf(asked + std::string(salt))));
    // Only small letters change; digits and signs of the base64 text stay.
    for (char& letter : signature)
        if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
    return asked + signature;
}

void BOClient::post() {
    // Dropping the batch loses nothing, since its records are still in the file.
    if (m_batch->records.empty() || m_isPaused) return m_batch.reset();
    m_www = m_engine->web.send({.url = m_batch->url,
        .post = m_batch->body,
        .headers = {{"Content-type", "application/json"}, {"Accept", "application/json, text/plain, */*"},
            {"authorization", "Bearer " + m_engine->settings.key("backOffice")}},
        .largestReply = 1 << 20});
}

void BOClient::processReply(const WebCall& reply) {
    const std::shared_ptr<BOStore::Batch> batch = std::exchange(m_batch, nullptr);
    if (!reply.ok()) return OnError("Request to BO server failed with error: " + reply.error(), false);
    std::vector<EventStatus> answers;
    try {
        const Json read = parseJson(reply.text(), "reply");
        if (!read.is_array()) throw DataError("it is no list");
        answers = recordFrom<std::vector<EventStatus>>(read, "reply");
    } catch (const DataError& error) {
        return OnError(fmt::format("Failed to parse response from BO server. \nReply:{} \nError: {}",
                           reply.text(), error.what()),
            true);
    }
    if (answers.empty()) return OnError("BO server has answered for none of the records", false);
    CrashReports& crashes = m_engine->crashes;
    bool rejected = false;
    for (std::size_t i = 0; i < std::min(answers.size(), batch->records.size()); ++i) {
        if (answers[i].status) continue;
        crashes.log(fmt::format("BO Reject: original: {}", readable(batch->records[i])));
        rejected = true;
    }
    if (rejected) {  // one reply answers all of them, so it is told once
        logWarning("BO server rejected some events:\"{}\"", reply.text());
        crashes.log(fmt::format("BO Reject: reply: {}", reply.text()));
        crashes.reportException("BO server rejected events");
    }
    // Rejected records are removed like accepted ones, or they would come back forever. With 20
    // records and 18 answers, `answered` is 18. The reply may arrive during a pause, after the
    // file was closed, so the task closes it again.
    work([batch, answered = static_cast<int>(std::min(answers.size(), batch->records.size())),
             paused = m_isPaused](BOStore& store) {
        store.remove(*batch, answered);
        if (paused) store.close();
    });
}

void BOClient::OnError(const std::string& message, bool crashReport) {
    m_dontSendBefore = std::max(m_dontSendBefore, m_engine->clock.real() + m_retryResendSec);
    logWarning("{}", message);
    // Errors that aren't worth a crash report don't use up the one report of this run.
    if (!crashReport || std::exchange(m_reportedOnce, true)) return;
    m_engine->crashes.log(message);
    m_engine->crashes.reportException("Error communicating with BO server");
}

void BOClient::tellFaults() {
    for (const std::string& fault : m_store->takeFaults()) {
        logError("{}", fault);
        m_engine->crashes.reportException(fault);
    }
}
