#include "content/ZipDataManager.h"

#include "base/Log.h"
#include "data/Json.h"
#include "text/Text.h"

#include <algorithm>

ZipDataManager::ZipDataManager(ContentServices services, Settings settings)
    : services_(std::move(services)), settings_(std::move(settings)) {}

int ZipDataManager::ReadVersionInWritableDirectory() const {
    return versionFrom(readTextFile(services_.writable / settings_.VersionPath));
}

int ZipDataManager::shippedVersion() const {
    return versionFrom(readTextFile(services_.shipped / settings_.VersionPath));
}

std::optional<Bytes> ZipDataManager::TryGetFileStreamBufferFromZip(const std::string& member) const {
    const Path zip = services_.writable / settings_.ZipPath;
    if (!std::filesystem::exists(zip)) return std::nullopt;
    try {
        return Zip(zip).read(member);
    } catch (const DataError& error) {
        logError("{}", error.what());
        return std::nullopt;
    }
}

std::optional<std::string> ZipDataManager::TryGetTextAssetFromZip(const std::string& member) const {
    const std::optional<Bytes> bytes = TryGetFileStreamBufferFromZip(member);
    return bytes ? std::optional<std::string>(textOf(*bytes)) : std::nullopt;
}

// The zip first: should the program stop between the two files, the worst is that the same zip is fetched once more.
bool ZipDataManager::install(std::span<const std::uint8_t> zip, int version) {
    const int before = ReadVersionInWritableDirectory();
    if (!replaceFile(services_.writable / settings_.ZipPath, zip)) return false;
    prevVersion_ = before;
    return replaceFile(services_.writable / settings_.VersionPath, std::to_string(version));
}

void ZipDataManager::installShippedIfMissing() {
    if (std::filesystem::exists(services_.writable / settings_.ZipPath)) return;
    const std::optional<Bytes> zip = readFile(services_.shipped / settings_.ZipPath);
    if (zip)
        install(*zip, shippedVersion());
    else
        logError("{}: missing from the program's own content", settings_.ZipPath);
}

void ZipDataManager::installShippedIfNewer() {
    installShippedIfMissing();
    if (const int shipped = shippedVersion(); shipped > ReadVersionInWritableDirectory())
        if (const std::optional<Bytes> zip = readFile(services_.shipped / settings_.ZipPath))
            install(*zip, shipped);
}

void ZipDataManager::CheckUpdate() {
    installShippedIfNewer();
    if (checking()) {
        report("Async Loader was not destroyed " + settings_.ZipPath);
        services_.routines.stop(check_);
    }
    services_.callInADay(settings_.job, settings_.dueKey, [self = Ref(this)] {
        if (self) self->CheckUpdate();
    });
    check_ = services_.routines.start(check(), this);
}

Routine ZipDataManager::check() {
    if (services_.server.empty()) {
        finish();
        co_return;
    }
    const std::string folder = services_.server + "/" + settings_.remoteFolder;
    const std::shared_ptr<WebCall> version =
        services_.web.get(URLAntiCacheRandomizer(folder + settings_.VersionPath));
    co_await finished(version);
    const int remote = version->ok() ? versionFrom(std::string(version->text())) : -1;
    if (!version->ok()) {
        report(fmt::format("<{}> onVersionDownloadCompleted failed with Error: {} v{}", settings_.logName,
            version->error(), remote));
    } else if (const int installed = ReadVersionInWritableDirectory(); remote > installed) {
        services_.crashes.log(fmt::format("<{}> Downloading {} started: currentVersion {} remoteVersion {}",
            settings_.logName, settings_.ZipPath, installed, remote));
        OnDownloadStart(remote);
        const std::shared_ptr<WebCall> zip =
            services_.web.get(URLAntiCacheRandomizer(folder + settings_.ZipPath));
        co_await finished(zip);
        take(*zip, remote);
    }
    finish();
}

void ZipDataManager::take(const WebCall& zip, int version) {
    const std::string name = fmt::format("<{}> onDataDownloadCompleted", settings_.logName);
    if (!zip.ok()) return report(fmt::format("{} with Error: {} v{}", name, zip.error(), version));
    if (!mayReplace(zip.body()))
        return report(
            fmt::format("{} : Validation of downloaded {} failed v{}", name, settings_.ZipPath, version));
    if (!install(zip.body(), version)) return;
    report(fmt::format("Successfully downloaded {} {}", settings_.ZipPath, version));
    OnDownloadEnd();
}

bool ZipDataManager::mayReplace(const Bytes& zip) const {
    try {
        return settings_.VerifiyFunc(Zip(zip, settings_.ZipPath), *this);
    } catch (const DataError& error) {
        logWarning("{}", error.what());
        return false;
    }
}

void ZipDataManager::finish() {
    if (std::exchange(isDone_, true)) return;
    OnDone();
}

void ZipDataManager::report(const std::string& text) const {
    logInfo("{}", text);
    services_.crashes.reportException(text);
}

ZipDataManager::Settings levelsZip() {
    // Levels are never taken away from a player: the fresh list is at least as long as the installed one.
    const auto lines = [](const std::optional<Bytes>& descriptor) {
        return descriptor ? static_cast<int>(splitLines(textOf(*descriptor)).size()) : 0;
    };
    return {.ZipPath = "levels.zip",
        .VersionPath = "levels_version.txt",
        .remoteFolder = "levels_2.0/",
        .logName = "LoadLevelsAsync",
        .job = -6,
        .dueKey = "LOAD_LEVELS_IDLE",
        .VerifiyFunc = [lines](const Zip& fresh, const ZipDataManager& installed) {
            const std::string descriptor(LEVEL_DESCRIPTOR);
            const int count = lines(fresh.read(descriptor));
            return count > 0 && count >= lines(installed.TryGetFileStreamBufferFromZip(descriptor));
        }};
}

ZipDataManager::Settings specialOfferZip() {
    return {.ZipPath = "special_offer.zip",
        .VersionPath = "special_offer_version.txt",
        .remoteFolder = "SpecialOffers/Android/",
        .logName = "LoadZipAsync",
        .job = -8,
        .dueKey = "LOAD_SPECIAL_OFFER_IDLE",
        .VerifiyFunc = [](const Zip& fresh, const ZipDataManager&) {
            return std::ranges::all_of(
                std::array{"special_offers.uab", "SpecialOffers_GameEventsSchedule.json",
                    "SpecialOffers_SpecialOffers.json"},
                [&](const char* member) { return fresh.read(member).has_value(); });
        }};
}
