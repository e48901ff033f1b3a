#include "content/DynamicBallanceLoader.h"

#include "base/Log.h"
#include "data/CredibleVersion.h"
#include "data/Json.h"
#include "packs/Zip.h"
#include "text/Text.h"

namespace {

constexpr std::uint32_t BALLANCE_IN_MEMORY_OBFUSCATION = 0x3C8F52E7;
constexpr std::uint8_t CH_BALLANCE_IN_MEMORY_OBFUSCATION = 0x5A;
constexpr int m_dynamicBalanceID = -5;
constexpr const char* DYNAMIC_BALANCE_IDLE = "DYNAMIC_BALANCE_IDLE";

// Names the program that has installed the balance in this folder.
Path installerFile(const Path& folder) { return folder / "installed_by.txt"; }

VersionInt versionOrZero(std::string_view text, const VersionInt& shipped) {
    const std::optional<VersionInt> version = VersionInt::fromText(text);
    const auto fits = [&](int VersionInt::*part) {
        return credibleVersion((*version).*part, shipped.*part) >= 0;
    };
    const bool known =
        version && fits(&VersionInt::BuildId) && fits(&VersionInt::Major) && fits(&VersionInt::Minor);
    if (!known) logWarning("<DynamicBallanceLoader> wrong version format");
    return known ? *version : VersionInt();
}

struct BalanceFile {
    Path path;
    std::string key;
    Bytes content;
};

// Reads the files of an unpacked pack. Files that lie in none of its folders aren't meant for the game.
std::vector<BalanceFile> filesIn(const Path& folder) {
    std::vector<BalanceFile> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        const std::string name = entry.path().lexically_relative(folder).generic_string();
        const std::size_t key = name.find("Assets");
        if (!entry.is_regular_file() || name.find('/') == name.npos) continue;
        std::optional<Bytes> content = readFile(entry.path());
        if (!content) continue;
        scrambleFile(name, *content);
        files.push_back({entry.path(), key == name.npos ? name : name.substr(key), std::move(*content)});
    }
    if (error) logError("{}: {}", folder.string(), error.message());
    return files;
}

}  // namespace

std::optional<VersionInt> VersionInt::fromText(std::string_view text) {
    const std::vector<std::string> parts = split(trim(text), '.');
    VersionInt version;
    int* numbers[] = {&version.BuildId, &version.Major, &version.Minor};
    if (parts.size() != std::size(numbers)) return std::nullopt;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if ((*numbers[i] = versionFrom(parts[i])) < 0) return std::nullopt;
    return version;
}

void scrambleFile(std::string_view name, Bytes& content) {
    if (name.find(".bytes") != name.npos) return;
    for (std::uint8_t& byte : content) byte ^= CH_BALLANCE_IN_MEMORY_OBFUSCATION;
}

// Scrambles a zip, or turns a scrambled one back.
static void scrambleWords(Bytes& zip) {
    for (std::size_t i = 0; i < zip.size(); ++i)
        zip[i] ^= static_cast<std::uint8_t>(BALLANCE_IN_MEMORY_OBFUSCATION >> 8 * (i % 4));
}

Bytes packToStoredForm(Bytes zip) {
    Bytes stored;
    for (int shift = 24; shift >= 0; shift -= 8)  // the highest byte comes first
        stored.push_back(static_cast<std::uint8_t>(zip.size() >> shift));
    scrambleWords(zip);
    stored.insert(stored.end(), zip.begin(), zip.end());
    return stored;
}

Bytes packFromStoredForm(std::span<const std::uint8_t> stored) {
    ByteReader reader(stored, "DynamicBalance.zip");
    std::size_t length = 0;
    for (int i = 0; i < 4; ++i) length = length << 8 | reader.u8();
    const auto scrambled = reader.bytes(length);
    Bytes zip(scrambled.begin(), scrambled.end());
    scrambleWords(zip);
    return zip;
}

DynamicBallanceLoader::DynamicBallanceLoader(
    ContentServices services, Register take, Judge canUse, std::string appVersion)
    : m_services(std::move(services)),
      m_take(std::move(take)),
      m_canUse(std::move(canUse)),
      m_appVersion(std::move(appVersion)) {
    endSwap();
    if (!ReadDynamicBallanceVersionInWritableDirectory() || installedVersion() <= shippedVersion()) drop();
}

std::optional<std::string> DynamicBallanceLoader::ReadDynamicBallanceVersionInWritableDirectory() const {
    return readTextFile(versionFile());
}

std::string DynamicBallanceLoader::shippedVersionText() const {
    return readTextFile(m_services.shipped / "DynamicBalance_version.txt")
        .value_or(std::string(VersionString));
}

VersionInt DynamicBallanceLoader::shippedVersion() const {
    return VersionInt::fromText(shippedVersionText()).value_or(VersionInt());
}

VersionInt DynamicBallanceLoader::installedVersion() const {
    const std::optional<std::string> downloaded = ReadDynamicBallanceVersionInWritableDirectory();
    return downloaded ? versionOrZero(*downloaded, shippedVersion()) : shippedVersion();
}

// Whether another version of the program has installed the balance. It may lack what this one can use.
bool DynamicBallanceLoader::mayLackSomething() const {
    return isThere(GetUnzipedPath()) && readTextFile(installerFile(GetUnzipedPath())) != thisProgram();
}

void DynamicBallanceLoader::drop() {
    for (const Path& each : {versionFile(), GetUnzipedPath(), oldFolder()}) removeAll(each);
}

// Brings back the old balance if the program was ended while a new one took its place.
void DynamicBallanceLoader::endSwap() {
    std::error_code error;
    if (!isThere(GetUnzipedPath()) && isThere(oldFolder()))
        std::filesystem::rename(oldFolder(), GetUnzipedPath(), error);
}

void DynamicBallanceLoader::check() {
    if (checking()) {
        m_services.crashes.reportException("Dynamic Balance Loader was not destroyed");
        m_services.routines.stop(m_check);
    }
    m_services.callInADay(m_dynamicBalanceID, DYNAMIC_BALANCE_IDLE, [self = Ref(this)] {
        if (self) self->check();
    });
    updateBallance();  // at once, since features that are built in this frame read the balance
    m_check = m_services.routines.start(ask(), this);
}

Routine DynamicBallanceLoader::ask() {
    if (m_services.server.empty()) co_return;
    const auto askForVersion = [this] {
        return m_services.web.get(URLAntiCacheRandomizer(m_services.server + "/DynamicBalance_version.txt"));
    };
    std::shared_ptr<WebCall> version = askForVersion();
    co_await finished(version);
    if (version->notFound() && isThere(GetUnzipedPath())) {
        // Whoever copies a new file to the server may remove the old one a moment before.
        co_await seconds(5);
        version = askForVersion();
        co_await finished(version);
    }
    if (version->notFound()) {
        takeBack();
        co_return;
    }
    if (!version->ok())
        logInfo("<DynamicBallanceLoader> onVersionDownloadCompleted error: {}", version->error());
    if (!version->ok()) co_return;
    const VersionInt there = versionOrZero(version->text(), shippedVersion()), here = installedVersion();
    if (there < here || (there == here && !mayLackSomething())) co_return;
    logInfo("<DynamicBallanceLoader> Downloading DynamicBallance.zip started");
    const std::shared_ptr<WebCall> pack =
        m_services.web.get(URLAntiCacheRandomizer(m_services.server + "/DynamicBalance.zip"));
    co_await finished(pack);
    if (!pack->ok()) {
        logInfo("<DynamicBallanceLoader> onZipDownloadCompleted error: {}", pack->error());
    } else if (install(pack->body(), version->text())) {
        updateBallance();
        OnChange();
    }
}

// The server has no balance any more. The downloaded one is deleted, so that later starts, which may be
// without a connection, don't use it either.
void DynamicBallanceLoader::takeBack() {
    if (!isThere(GetUnzipedPath())) return;
    drop();
    m_take({});
    OnChange();
}

bool DynamicBallanceLoader::install(std::span<const std::uint8_t> stored, std::string_view version) const {
    try {
        unpack(stored);
        replaceFile(versionFile(), version);  // if this fails, the same pack is fetched once more
        return true;
    } catch (const std::exception& error) {
        logWarning("{}", error.what());
        m_services.crashes.reportException(error.what());
        return false;
    }
}

// Unpacks beside the old balance and swaps: a broken pack or a full disk leaves the old one as it was.
void DynamicBallanceLoader::unpack(std::span<const std::uint8_t> stored) const {
    const Path fresh = m_services.writable / "DynamicBalance_new";
    removeAll(fresh);
    removeAll(oldFolder());
    if (!Zip(packFromStoredForm(stored), "DynamicBalance.zip").unpack(fresh)) {
        removeAll(fresh);
        throw DataError("DynamicBalance.zip: can't be unpacked here");
    }
    keepWhatCanBeUsed(fresh);
    // Only this last file waits for the disk. All others are on their way there already.
    if (!replaceFile(installerFile(fresh), thisProgram()))
        throw DataError("DynamicBalance: can't be written");
    if (isThere(GetUnzipedPath())) std::filesystem::rename(GetUnzipedPath(), oldFolder());
    std::filesystem::rename(fresh, GetUnzipedPath());
    removeAll(oldFolder());
}

// The server has one pack for all programs, so this program may be unable to use some of its files. In their
// place it keeps those that it had before.
void DynamicBallanceLoader::keepWhatCanBeUsed(const Path& fresh) const {
    for (const BalanceFile& file : filesIn(fresh)) {
        if (!m_canUse || m_canUse(file.key, file.content)) continue;
        const std::optional<Bytes> before = readFile(GetUnzipedPath() / file.path.lexically_relative(fresh));
        if (!before || !replaceFile(file.path, *before, Flush::bySystem)) removeAll(file.path);
    }
}

void DynamicBallanceLoader::updateBallance() const {
    if (!isThere(GetUnzipedPath())) return;
    Files files;
    for (BalanceFile& file : filesIn(GetUnzipedPath())) files[file.key] = std::move(file.content);
    m_take(std::move(files));
}
