#pragma once

#include "content/ContentServices.h"
#include "packs/Zip.h"

#include <compare>

// Content that travels as a zip with a version number: the levels, the special offers.
//
// A copy ships with the program. It is installed when it is newer than the installed one or has more in it,
// and when the installed one is missing or damaged. Once at every start and then once a day the content
// server is asked; a newer zip replaces the installed one only when it is whole and valid. Whatever goes
// wrong, the old content stays, and nobody ever has less of it than before.
class ZipDataManager : public Tracked {
public:
    struct Settings {
        std::string ZipPath;  // file names, the same on this machine and on the server
        std::string VersionPath;
        std::string remoteFolder;  // ends with a slash
        std::string logName;       // its reports begin with this name
        int job = 0;               // the number of the daily check
        std::string dueKey;
        // A file that remembers which zip was found whole. Only for zips whose check would hold up each
        // start; else empty.
        std::string checkedPath = {};
        // Whether a zip is whole and the game can use it.
        std::function<bool(const Zip& zip)> VerifiyFunc;
        // How much is in a zip. A good zip is never replaced by one with less in it. Without this
        // function only the versions are compared.
        std::function<std::size_t(const Zip& zip)> amount = {};
        // A run that has begun to read a zip stays with it, since its members belong together: newer zips
        // wait for the next start.
        bool holdsForARun = false;
    };
    ZipDataManager(ContentServices services, Settings settings);

    void installShippedIfMissing();
    void CheckUpdate();  // installs a newer shipped copy, then asks the server
    [[nodiscard]] bool checking() const { return m_services.routines.running(m_check); }

    [[nodiscard]] int ReadVersionInWritableDirectory() const;  // -1 when there is none
    [[nodiscard]] int versionInUse() const;                    // the version of the zip that is read now
    void useNewest() { m_opened = nullptr; }  // reads the newest zip from now on, as after a start
    // The version that the installed zip has replaced; 0: it has replaced none in this run.
    [[nodiscard]] int PrevVersion() const { return m_prevVersion; }
    [[nodiscard]] std::optional<Bytes> TryGetFileStreamBufferFromZip(const std::string& member) const;
    [[nodiscard]] std::optional<std::string> TryGetTextAssetFromZip(const std::string& member) const;

    [[nodiscard]] bool IsDone() const { return m_isDone; }
    Event<> OnDone;              // raised once in a run: the first check is over, whatever came of it
    Event<int> OnDownloadStart;  // tells the version on the server
    Event<> OnDownloadEnd;       // the downloaded zip is installed

private:
    Routine check();
    void take(const WebCall& zip, int version);
    [[nodiscard]] bool isUsable(const Bytes& zip) const;
    [[nodiscard]] bool isWhole(const Bytes& own, const Bytes& shipped) const;
    [[nodiscard]] std::weak_ordering compareAmounts(const Bytes& one, const Bytes& other) const;
    void installShippedIfNewer();
    bool install(std::span<const std::uint8_t> zip, int version);
    void finish();
    void report(const std::string& text) const;
    [[nodiscard]] int shippedVersion() const;

    ContentServices m_services;
    Settings m_settings;
    // The zip stays open, since opening it takes longer than reading a level.
    mutable std::shared_ptr<const Zip> m_opened;
    mutable int m_openedVersion = -1;
    RoutineId m_check = RoutineId::none;
    int m_prevVersion = 0;
    bool m_isDone = false;
};

ZipDataManager::Settings levelsZip();
ZipDataManager::Settings specialOfferZip();

constexpr std::string_view LEVEL_DESCRIPTOR = "LevelsDescriptor.txt";
