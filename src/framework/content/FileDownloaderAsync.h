#pragma once

#include "content/ContentServices.h"

// Downloads one file into memory, checks it, and tries again when that fails.
class FileDownloaderAsync : public Tracked {
public:
    // With `crc` 0 any content is right. `done` is called once, however the download ends.
    FileDownloaderAsync(ContentServices services, std::string url, std::uint32_t crc, int retries,
        std::function<void(FileDownloaderAsync&)> done);
    ~FileDownloaderAsync() override { Dispose(); }
    void Start();
    // Gives up on a server that sends nothing. To be called once a frame. `othersMove` says that other
    // downloads go on. The network is well then, so this file gets all its retries again.
    void CheckDownloadStarted(bool othersMove);
    void Dispose();  // stops it; `done` isn't called any more

    [[nodiscard]] bool IsFailed() const { return m_failed; }
    [[nodiscard]] bool FailedCrcCheck() const { return m_failedCrc; }  // the checksum was wrong at least once
    [[nodiscard]] bool isMissing() const { return m_missing; }         // the server has no such file
    [[nodiscard]] float ProgressInPercents() const {
        return m_request ? m_request->percent() : m_complete ? 100.f : 0.f;
    }
    [[nodiscard]] const Bytes& Data() const { return m_data; }

private:
    void ended(WebCall& call);

    ContentServices m_services;
    std::string m_url;
    std::uint32_t m_crc;
    int m_retries;
    std::function<void(FileDownloaderAsync&)> m_done;
    std::shared_ptr<WebCall> m_request;
    Seconds m_started = 0;
    Bytes m_data;
    bool m_failed = false, m_failedCrc = false, m_missing = false, m_complete = false;
};
