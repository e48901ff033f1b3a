/*
 * Start() sends a request and ended() takes its result: a good body is kept and reported through
 * m_done, a bad one leads back to Start() until the retries are used up, and then m_done hears of
 * the failure.
 */
#include "content/FileDownloaderAsync.h"

#include "base/Log.h"
#include "content/AssetBundlesDownloader.h"
#include "data/Digest.h"

namespace {
constexpr Seconds timeout = 30;  // for the first byte
}

FileDownloaderAsync::FileDownloaderAsync(ContentServices services, std::string url, std::uint32_t crc,
    int retries, std::function<void(FileDownloaderAsync&)> done)
    : m_services(std::move(services)),
      m_url(std::move(url)),
      m_crc(crc),
      m_retries(retries),
      m_done(std::move(done)) {}

void FileDownloaderAsync::Start() {
    m_request = m_services.web.get(URLAntiCacheRandomizer(m_url));
    m_request->ended.connect(this, &FileDownloaderAsync::ended);
    m_started = m_services.clock.real();
    logInfo("<OK> {} Started", m_url);
}

void FileDownloaderAsync::Dispose() {
    if (!m_request) return;
    // Disconnected before the cancelling, so that cancel() can't lead to ended() and from there to
    // a retry or m_done.
    m_request->ended.disconnect(this, &FileDownloaderAsync::ended);
    m_request->cancel();
    m_request.reset();
}

void FileDownloaderAsync::CheckDownloadStarted(bool othersMove) {
    // Only the wait for the first byte is limited. Once something has arrived, a slow transfer may
    // take as long as it needs.
    if (!m_request || m_request->received() > 0 || m_services.clock.real() - m_started <= timeout) return;
    if (othersMove) m_retries = AssetBundlesDownloader::MAX_ERROR_CONNECTION_RETRIES;
    logInfo("CheckDownloadStarted FAILED, cancelling {}", m_url);
    m_request->cancel();
}

void FileDownloaderAsync::ended(WebCall& call) {
    // Empties the member first, because Start() below puts the next request there. The local
    // pointer keeps `call` alive until this function returns.
    const std::shared_ptr<WebCall> request = std::exchange(m_request, nullptr);
    const std::uint32_t crc = crc32(call.body());
    if (call.ok() && (m_crc == 0 || crc == m_crc)) {
        m_data = call.takeBody();
        m_complete = true;
        return m_done(*this);
    }
    if (call.ok()) {
        m_failedCrc = true;
        m_services.crashes.log(fmt::format("FileDownloaderAsync failed to load from url:{}, CRC32 differs. "
                                           "Expected: {}, Got: {}, Downloaded: {} bytes",
            m_url, m_crc, crc, call.body().size()));
        m_services.crashes.reportException("FileDownloaderAsync faied to load file");
    }
    m_missing = call.notFound();
    logInfo("onError() {}", m_url);
    // The counter is tested before it is lowered: 2 retries allow three requests in all, unless
    // CheckDownloadStarted() fills it up again.
    if (m_retries-- > 0) return Start();
    m_failed = true;
    m_done(*this);
}
