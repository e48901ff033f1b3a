#include "content/AssetBundlesDownloader.h"

#include "base/Log.h"
#include "content/FailedPacks.h"

#include <algorithm>

std::optional<std::uint32_t> AssetBundlesConfig::crcOf(std::string_view file) const {
    const auto found = std::ranges::find(DownloadBundles, file);
    const auto place = static_cast<std::size_t>(found - DownloadBundles.begin());
    return place < DownloadBundlesCrc.size() ? std::optional(DownloadBundlesCrc[place]) : std::nullopt;
}

void AssetBundlesDownloader::Start(const AssetBundlesConfig& config, const std::vector<std::string>& files) {
    m_fileDownloader.clear();
    m_completeCount = 0;
    m_connectionErrorCount = 0;
    m_failedCrcCheck = m_cantSave = false;
    m_state = files.empty() ? State::done : State::busy;
    for (const std::string& name : files) {
        const std::optional<std::uint32_t> crc = config.crcOf(name);
        if (!crc || !hasServer(config)) {
            logWarning("{}: can't be downloaded, the configuration has no {} for it", name,
                crc ? "server" : "checksum");
            return fail();
        }
        const std::string url = serverFor(config) + "/" + config.RootFolder + name;
        m_fileDownloader.push_back(
            std::make_unique<FileDownloaderAsync>(m_services, url, *crc, MAX_ERROR_CONNECTION_RETRIES,
                [this, name, place = config.RootFolder + name](FileDownloaderAsync& file) {
                    const bool wasBusy = IsBusy();
                    OnDownloadComplete(file, name);
                    // Notes a pack that has failed. While the device is offline the pack isn't to blame, and
                    // isn't noted.
                    if (wasBusy && Error() && m_services.online())
                        FailedPacks(m_services).add(place, file.FailedCrcCheck() || file.isMissing());
                }));
    }
    for (const auto& file : m_fileDownloader) file->Start();
}

void AssetBundlesDownloader::OnDownloadComplete(FileDownloaderAsync& file, const std::string& name) {
    if (m_state != State::busy) return;
    if (file.IsFailed()) {
        m_failedCrcCheck = file.FailedCrcCheck();
        return fail();
    }
    m_cantSave = !replaceFile(m_services.writable / name, file.Data());
    if (m_cantSave) return fail();
    if (++m_completeCount == m_fileDownloader.size()) m_state = State::done;
}

void AssetBundlesDownloader::fail() {
    m_state = State::failed;
    // Only stops the downloads. They are destroyed at the next start, since one of them may be calling
    // this function.
    for (const auto& file : m_fileDownloader) file->Dispose();
}

float AssetBundlesDownloader::Update() {
    if (m_services.online())
        m_connectionErrorCount = 0;
    else if (++m_connectionErrorCount > MAX_ERROR_CONNECTION_FRAMES && IsBusy())
        fail();
    const bool moving = std::ranges::any_of(m_fileDownloader,
        [](const auto& file) { return file->ProgressInPercents() > 0 && file->ProgressInPercents() < 100; });
    float percents = 0;
    for (const auto& file : m_fileDownloader) {
        file->CheckDownloadStarted(moving);
        percents += file->ProgressInPercents();
    }
    return m_fileDownloader.empty() ? 1 : percents / 100 / static_cast<float>(m_fileDownloader.size());
}

void AssetBundlesDownloader::HandleDone() {
    const Event<> done = std::exchange(OnDone, {});
    done();
}
