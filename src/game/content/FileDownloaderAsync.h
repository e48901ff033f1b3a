#pragma once

#include "content/ContentServices.h"

// One file on its way into memory, checked and tried again when it fails.
class FileDownloaderAsync : public Tracked {
public:
    // `crc` 0 takes any content. `done` comes once, however it ends.
    FileDownloaderAsync(ContentServices services, std::string url, std::uint32_t crc, int retries,
        std::function<void(FileDownloaderAsync&)> done);
    ~FileDownloaderAsync() override { Dispose(); }
    void Start();
    // Once a frame: gives up on a server that sends nothing. `othersMove` says that the network itself is well, so
    // that the wait doesn't cost this file its retries.
    void CheckDownloadStarted(bool othersMove);
    void Dispose();  // nothing is heard of it any more

    [[nodiscard]] bool IsFailed() const { return failed_; }
    [[nodiscard]] bool FailedCrcCheck() const { return failedCrc_; }  // at least once
    [[nodiscard]] float ProgressInPercents() const {
        return request_ ? request_->percent() : complete_ ? 100.f : 0.f;
    }
    [[nodiscard]] const Bytes& Data() const { return data_; }

private:
    void ended(WebCall& call);

    ContentServices services_;
    std::string url_;
    std::uint32_t crc_;
    int retries_;
    std::function<void(FileDownloaderAsync&)> done_;
    std::shared_ptr<WebCall> request_;
    Seconds started_ = 0;
    Bytes data_;
    bool failed_ = false, failedCrc_ = false, complete_ = false;
};
