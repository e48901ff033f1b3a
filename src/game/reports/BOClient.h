#pragma once

#include "base/Event.h"
#include "reports/BOStore.h"
#include "scene/Component.h"

#include <future>

class BOBaseEvent;
class Engine;
class VantrelPrefs;
class WebCall;

// Carries records to the back office, in batches of up to twenty. Whatever happens on the way, each record
// arrives: it is kept in a file until the back office has answered for it, and is sent again if need be. If
// the program is killed, at most the last five seconds are lost. Files and signatures are the worker's work;
// a report costs the frame only its text.
//
// Without an address in the settings nothing is kept and nothing is sent.
class BOClient : public Component {
public:
    void Init(Engine& engine, VantrelPrefs& prefs);
    [[nodiscard]] bool hasServer() const { return !m_url.empty(); }

    void startSending() { m_sends = true; }  // until then records are kept in the file

    void processReport(const BOBaseEvent& boEvent);
    void closeReportsFile();  // writes all records to the disk before it returns

    Event<bool> appPauseHandler;  // the player has left for another program, or is back

    // Returns `url` with the number behind it, such as "https://.../api_v2/postEvents?1F4", and then a
    // signature. The signature proves that we know the salt.
    [[nodiscard]] static std::string signedUrl(std::string_view url, std::string_view salt, unsigned number);

protected:
    void frame() override;
    void applicationPaused(bool paused) override;
    void destroy() override { closeReportsFile(); }

private:
    [[nodiscard]] bool maySend();
    void work(std::function<void(BOStore&)> what);
    void write();
    void prepareBatch();
    void post();
    void processReply(const WebCall& reply);
    void OnError(const std::string& message, bool crashReport);
    void tellFaults();

    Engine* m_engine = nullptr;
    VantrelPrefs* m_prefs = nullptr;
    std::string m_url;
    std::shared_ptr<BOStore> m_store;  // only the worker may use it while `m_work` runs
    std::shared_future<void> m_work;   // the worker's last task for the store; they run one after another
    std::vector<Bytes> m_news;         // records that the store doesn't have yet
    std::shared_ptr<BOStore::Batch> m_batch;  // the batch that is being made or sent
    std::shared_ptr<WebCall> m_www;
    double m_dontSendBefore = 0, m_sendAfter = 0, m_saveAfter = 0;
    bool m_sends = false;
    bool m_isPaused = false;
    bool m_reportedOnce = false;
};
