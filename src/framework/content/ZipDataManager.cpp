/*
 * Keeps a zip and its version number in the writable folder and reads content from it. CheckUpdate
 * first sets the shipped copy against the installed one, then starts a routine that asks the
 * server for its number and fetches the zip when that number is higher. Both ways end in install,
 * which, unless the run holds its zip, drops the open one so that the next read sees the new
 * content. What counts as usable, and how much a zip holds, comes from the Settings built at the
 * end.
 */
#include "content/ZipDataManager.h"

#include "base/Log.h"
#include "content/SpecialOfferText.h"
#include "data/CredibleVersion.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "design/Playable.h"
#include "text/Text.h"

#include <algorithm>

ZipDataManager::ZipDataManager(ContentServices services, Settings settings)
    : m_services(std::move(services)), m_settings(std::move(settings)) {}

int ZipDataManager::ReadVersionInWritableDirectory() const {
    return credibleVersion(
        versionFrom(readTextFile(m_services.writable / m_settings.VersionPath)), shippedVersion());
}

// Once a zip is open this can differ from the installed number: with 12 open and held for the run,
// installing 13 leaves this at 12 until useNewest.
int ZipDataManager::versionInUse() const {
    return m_opened ? m_openedVersion : ReadVersionInWritableDirectory();
}

int ZipDataManager::shippedVersion() const {
    return versionFrom(readTextFile(m_services.shipped / m_settings.VersionPath));
}

std::optional<Bytes> ZipDataManager::TryGetFileStreamBufferFromZip(const std::string& member) const {
    const Path zip = m_services.writable / m_settings.ZipPath;
    if (!m_opened && !isThere(zip)) return std::nullopt;
    try {
        // Opened at the first read and then kept. If opening throws, m_opened stays null and the
        // next read tries again.
        if (!m_opened) {
            m_opened = std::make_shared<const Zip>(zip);
            // Taken together with the zip, so that the number still fits the open content after a
            // later install.
            m_openedVersion = ReadVersionInWritableDirectory();
        }
        return m_opened->read(member);
    } catch (const DataError& error) {
        logError("{}", error.what());
        return std::nullopt;
    }
}

std::optional<std::string> ZipDataManager::TryGetTextAssetFromZip(const std::string& member) const {
    const std::optional<Bytes> bytes = TryGetFileStreamBufferFromZip(member);
    return bytes ? std::optional<std::string>(textOf(*bytes)) : std::nullopt;
}

// Writes the zip first, then its version. If the program stops between the two, the worst is that the same
// zip is fetched once more.
bool ZipDataManager::install(std::span<const std::uint8_t> zip, int version) {
    const int before = ReadVersionInWritableDirectory();
    if (!m_settings.holdsForARun) m_opened = nullptr;
    if (!replaceFile(m_services.writable / m_settings.ZipPath, zip)) return false;
    m_prevVersion = before;
    return replaceFile(m_services.writable / m_settings.VersionPath, std::to_string(version));
}

void ZipDataManager::installShippedIfMissing() {
    if (isThere(m_services.writable / m_settings.ZipPath)) return;
    const std::optional<Bytes> zip = readFile(m_services.shipped / m_settings.ZipPath);
    if (zip)
        install(*zip, shippedVersion());
    else
        logError("{}: missing from the program's own content", m_settings.ZipPath);
}

// The installed zip may have come from the server, with a greater version than the shipped one, and yet less
// in it. Then the shipped zip replaces it, but keeps the greater version. Otherwise the server's zip would be
// fetched again.
//
// Only publishing raises the number, and whoever builds the program himself changes levels and offers in
// between, or takes such a change back. So the shipped zip also replaces another one of the same number, and
// one that came with an earlier build.
void ZipDataManager::installShippedIfNewer() {
    installShippedIfMissing();
    const std::optional<Bytes> shipped = readFile(m_services.shipped / m_settings.ZipPath),
                               own = readFile(m_services.writable / m_settings.ZipPath);
    if (!shipped) return;
    const int brings = shippedVersion(), has = ReadVersionInWritableDirectory();
    const Path lastShipped = m_services.writable / (m_settings.ZipPath + "_shipped.txt");
    const auto noteOf = [](const Bytes& zip, int version) {
        return fmt::format("{} {}", crc32(zip), version);
    };
    if (!own || !isWhole(*own, *shipped)) {
        // A missing or damaged zip gives up its number too. With 7 shipped and 9 on record, 7 is
        // written, so a server at 9 counts as newer and its zip is fetched again.
        install(*shipped, brings);
    } else if (*own != *shipped || brings != has) {
        const std::weak_ordering amount = compareAmounts(*shipped, *own);
        // A lower shipped number can still be newer. Say an earlier build's zip was installed
        // under the server's number 9 and noted with it: a build that ships 7 finds that the note
        // matches and replaces it. Without a match, the installed zip stays when the amounts are
        // equal.
        const bool newer =
            brings >= has || (*own != *shipped && readTextFile(lastShipped) == noteOf(*own, has));
        // The amount goes before the number: 320 levels shipped as 7 replace 300 installed as 9,
        // while 300 shipped as 9 leave 320 installed as 7 alone.
        if (amount < 0 || (amount == 0 && !newer)) return;
        install(*shipped, std::max(brings, has));
    }
    // The returns above skip this, so a server's zip that stays isn't noted as shipped. The number
    // is read back because install may have been given the greater one.
    const std::string note = noteOf(*shipped, ReadVersionInWritableDirectory());
    if (readTextFile(lastShipped) != note) replaceFile(lastShipped, note);
}

std::weak_ordering ZipDataManager::compareAmounts(const Bytes& one, const Bytes& other) const {
    if (!m_settings.amount || one == other) return std::weak_ordering::equivalent;
    const auto amountIn = [this](const Bytes& zip) -> std::size_t {
        try {
            return m_settings.amount(Zip(zip, m_settings.ZipPath));
        } catch (const DataError&) {
            // A zip that can't be opened counts as empty, so it loses to one with anything in it.
            return 0;
        }
    };
    return amountIn(one) <=> amountIn(other);
}

// Whether the installed zip is whole. The shipped one always counts as whole, since it would only be
// installed again. The outcome is kept until either of them changes.
bool ZipDataManager::isWhole(const Bytes& own, const Bytes& shipped) const {
    if (own == shipped) return true;
    if (m_settings.checkedPath.empty()) return isUsable(own);
    const Path checked = m_services.writable / m_settings.checkedPath;
    const std::string both = fmt::format("{} {}", crc32(own), crc32(shipped));
    if (readTextFile(checked) == both) return true;
    // A failed check isn't remembered, so the same zip is checked again next time.
    if (!isUsable(own)) return false;
    replaceFile(checked, both);
    return true;
}

void ZipDataManager::CheckUpdate() {
    installShippedIfNewer();
    // An earlier check may still be waiting for an answer. It is stopped first, so that two of
    // them can't install over each other.
    if (checking()) {
        report("Async Loader was not destroyed " + m_settings.ZipPath);
        m_services.routines.stop(m_check);
    }
    // Each call books the next one, which makes the check daily. The Ref is tested because the
    // manager may be gone by then.
    m_services.callInADay(m_settings.job, m_settings.dueKey, [self = Ref(this)] {
        if (self) self->CheckUpdate();
    });
    m_check = m_services.routines.start(check(), this);
}

Routine ZipDataManager::check() {
    if (m_services.server.empty()) {
        finish();
        co_return;
    }
    const std::string folder = m_services.server + "/" + m_settings.remoteFolder;
    const std::shared_ptr<WebCall> version =
        m_services.web.get(URLAntiCacheRandomizer(folder + m_settings.VersionPath));
    co_await finished(version);
    const int remote =
        version->ok() ? credibleVersion(versionFrom(std::string(version->text())), shippedVersion()) : -1;
    if (!version->ok()) {
        report(fmt::format("<{}> onVersionDownloadCompleted failed with Error: {} v{}", m_settings.logName,
            version->error(), remote));
    } else if (const int installed = ReadVersionInWritableDirectory(); remote > installed) {
        m_services.crashes.log(fmt::format("<{}> Downloading {} started: currentVersion {} remoteVersion {}",
            m_settings.logName, m_settings.ZipPath, installed, remote));
        // OnDownloadEnd follows this only when the zip has been installed, so a listener can't
        // count on it.
        OnDownloadStart(remote);
        const std::shared_ptr<WebCall> zip =
            m_services.web.get(URLAntiCacheRandomizer(folder + m_settings.ZipPath));
        co_await finished(zip);
        take(*zip, remote);
    }
    finish();
}

void ZipDataManager::take(const WebCall& zip, int version) {
    const std::string name = fmt::format("<{}> onDataDownloadCompleted", m_settings.logName);
    if (!zip.ok()) return report(fmt::format("{} with Error: {} v{}", name, zip.error(), version));
    const Bytes installed = readFile(m_services.writable / m_settings.ZipPath).value_or(Bytes());
    if (!isUsable(zip.body()) || compareAmounts(zip.body(), installed) < 0)
        return report(
            fmt::format("{} : Validation of downloaded {} failed v{}", name, m_settings.ZipPath, version));
    if (!install(zip.body(), version)) return;
    report(fmt::format("Successfully downloaded {} {}", m_settings.ZipPath, version));
    OnDownloadEnd();
}

// A zip can fail by a false from VerifiyFunc or by a DataError, whether from opening it or from
// the check. Both end as false here; other exceptions pass through.
bool ZipDataManager::isUsable(const Bytes& zip) const {
    try {
        return m_settings.VerifiyFunc(Zip(zip, m_settings.ZipPath));
    } catch (const DataError& error) {
        logWarning("{}", error.what());
        return false;
    }
}

void ZipDataManager::finish() {
    // The flag is set before the listeners run, and later daily checks stop here.
    if (std::exchange(m_isDone, true)) return;
    OnDone();
}

void ZipDataManager::report(const std::string& text) const {
    logInfo("{}", text);
    m_services.crashes.reportException(text);
}

namespace {

// Throws DataError unless every level that is listed is there and can be played.
void checkLevels(const Zip& zip) {
    for (const std::string& name : zip.names()) {
        if (!name.ends_with("Descriptor.txt")) continue;
        // A line "12" in a list asks for the member "12.json".
        for (const std::string& level : splitLines(textOf(*zip.read(name)))) {
            const std::optional<Bytes> text = zip.read(level + ".json");
            if (!text) throw DataError(fmt::format("{}: {} is listed and missing", name, level));
            playableLevel(textOf(*text), level);
        }
    }
}

}  // namespace

ZipDataManager::Settings levelsZip() {
    // Counts the lines of the main list alone, while checkLevels goes through every member whose
    // name ends in "Descriptor.txt". Without the main list the amount is 0.
    constexpr auto countLevels = [](const Zip& zip) {
        const std::optional<Bytes> list = zip.read(std::string(LEVEL_DESCRIPTOR));
        return list ? splitLines(textOf(*list)).size() : 0;
    };
    return {.ZipPath = "levels.zip",
        .VersionPath = "levels_version.txt",
        .remoteFolder = "levels_2.0/",
        .logName = "LoadLevelsAsync",
        .job = -6,
        .dueKey = "LOAD_LEVELS_IDLE",
        .checkedPath = "levels_checked.txt",
        .VerifiyFunc =
            [countLevels](const Zip& zip) {
                checkLevels(zip);
                // checkLevels has nothing to object to in a zip without any list, so the count is
                // tested as well.
                return countLevels(zip) > 0;
            },
        .amount = countLevels};
}

// There is no amount, so the versions alone decide between two whole packs. There is no
// checkedPath either, so a pack that differs from the shipped one is checked at each CheckUpdate.
ZipDataManager::Settings specialOfferZip() {
    return {.ZipPath = "special_offer.zip",
        .VersionPath = "special_offer_version.txt",
        .remoteFolder = "SpecialOffers/Android/",
        .logName = "LoadZipAsync",
        .job = -8,
        .dueKey = "LOAD_SPECIAL_OFFER_IDLE",
        .VerifiyFunc =
            [](const Zip& zip) {
                const std::optional<Bytes> pack = zip.read("special_offers.uab"),
                                           schedule = zip.read("SpecialOffers_GameEventsSchedule.json"),
                                           offers = zip.read("SpecialOffers_SpecialOffers.json");
                if (!pack || !schedule || !offers) return false;
                parseJson(textOf(*schedule), "SpecialOffers_GameEventsSchedule.json");
                // An offer that can't be read doesn't fail the pack, since offersFrom leaves it
                // out and still returns the others.
                return offersFrom(textOf(*offers)).has_value();
            },
        .holdsForARun = true};
}
