#pragma once

#include "content/FileDownloaderAsync.h"
#include "data/Record.h"

// The packs of the islands: which of them come with the program, and the address of the others.
struct AssetBundlesConfig {
    std::vector<std::string> InstalledBundles;
    std::string Url;         // host, without "http://"; empty: the server of all other content
    std::string RootFolder;  // with a slash at its end
    std::vector<std::string> DownloadBundles;
    std::vector<std::uint32_t> DownloadBundlesCrc;  // the checksums of `DownloadBundles`, in the same order
    // The pack's checksum; nothing for a file that isn't listed.
    [[nodiscard]] std::optional<std::uint32_t> crcOf(std::string_view file) const;
    RECORD(AssetBundlesConfig, InstalledBundles, Url, RootFolder, DownloadBundles, DownloadBundlesCrc)
};

// Fetches missing packs, all at once. Its owner calls Update once a frame, and HandleDone at the end.
class AssetBundlesDownloader : public Tracked {
public:
    // After more frames than this in a row without a connection, the downloads fail.
    static constexpr int MAX_ERROR_CONNECTION_FRAMES = 10;
    static constexpr int MAX_ERROR_CONNECTION_RETRIES = 3;

    explicit AssetBundlesDownloader(ContentServices services) : m_services(std::move(services)) {}
    void Start(const AssetBundlesConfig& config, const std::vector<std::string>& files);
    [[nodiscard]] bool hasServer(const AssetBundlesConfig& config) const {
        return !serverFor(config).empty();
    }
    float Update();  // the progress, 0 to 1
    void HandleDone();

    [[nodiscard]] bool Error() const { return m_state == State::failed; }
    [[nodiscard]] bool IsDone() const { return m_state == State::done || m_state == State::failed; }
    [[nodiscard]] bool IsBusy() const { return m_state == State::busy; }
    [[nodiscard]] bool FailedCrc() const { return m_failedCrcCheck; }
    [[nodiscard]] bool CantSave() const { return m_cantSave; }  // a pack came, and the disk didn't take it

    Event<> OnDone;  // forgets its listeners once it has been raised

private:
    enum class State { idle, busy, done, failed };
    void OnDownloadComplete(FileDownloaderAsync& file, const std::string& name);
    [[nodiscard]] std::string serverFor(const AssetBundlesConfig& config) const {
        return config.Url.empty() ? m_services.server : "http://" + config.Url;
    }
    void fail();

    ContentServices m_services;
    State m_state = State::idle;
    std::vector<std::unique_ptr<FileDownloaderAsync>> m_fileDownloader;
    std::size_t m_completeCount = 0;
    int m_connectionErrorCount = 0;
    bool m_failedCrcCheck = false, m_cantSave = false;
};
