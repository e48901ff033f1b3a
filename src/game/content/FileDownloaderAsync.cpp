#include "content/FileDownloaderAsync.h"

#include "base/Log.h"
#include "content/AssetBundlesDownloader.h"
#include "data/Digest.h"

namespace {
constexpr Seconds timeout = 30;  // for the first byte
}

FileDownloaderAsync::FileDownloaderAsync(ContentServices services, std::string url, std::uint32_t crc,
    int retries, std::function<void(FileDownloaderAsync&)> done)
    : services_(std::move(services)),
      url_(std::move(url)),
      crc_(crc),
      retries_(retries),
      done_(std::move(done)) {}

void FileDownloaderAsync::Start() {
    request_ = services_.web.get(URLAntiCacheRandomizer(url_));
    request_->ended.connect(this, &FileDownloaderAsync::ended);
    started_ = services_.clock.real();
    logInfo("<OK> {} Started", url_);
}

void FileDownloaderAsync::Dispose() {
    if (!request_) return;
    request_->ended.disconnect(this, &FileDownloaderAsync::ended);
    request_->cancel();
    request_.reset();
}

void FileDownloaderAsync::CheckDownloadStarted(bool othersMove) {
    if (!request_ || request_->received() > 0 || services_.clock.real() - started_ <= timeout) return;
    if (othersMove) retries_ = AssetBundlesDownloader::MAX_ERROR_CONNECTION_RETRIES;
    logInfo("CheckDownloadStarted FAILED, cancelling {}", url_);
    request_->cancel();
}

void FileDownloaderAsync::ended(WebCall& call) {
    const std::shared_ptr<WebCall> request = std::exchange(request_, nullptr);
    const std::uint32_t crc = crc32(call.body());
    if (call.ok() && (crc_ == 0 || crc == crc_)) {
        data_ = call.takeBody();
        complete_ = true;
        return done_(*this);
    }
    if (call.ok()) {
        failedCrc_ = true;
        services_.crashes.log(fmt::format("FileDownloaderAsync failed to load from url:{}, CRC32 differs. "
                                          "Expected: {}, Got: {}, Downloaded: {} bytes",
            url_, crc_, crc, call.body().size()));
        services_.crashes.reportException("FileDownloaderAsync faied to load file");
    }
    logInfo("onError() {}", url_);
    if (retries_-- > 0) return Start();
    failed_ = true;
    done_(*this);
}
