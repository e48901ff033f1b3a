#pragma once

#include "files/Files.h"

class Clock;
class CrashReports;

// Who this installation of the program is, what its player has agreed to, and which version ran last. Each is
// a small file of its own, so that it outlives the player's state.
class Installation {
public:
    Installation(Path folder, std::string appVersion, const Clock& clock, CrashReports& crashes);

    void GetOrCreateUniqueInstallId();
    [[nodiscard]] const std::string& InstallId() const { return m_installId; }

    // The number by which support and other players name this player; -1 until the server has given one.
    [[nodiscard]] std::int64_t ShortUserID() const { return m_shortUserId; }
    void SaveShortUserID(const std::string& text);  // throws DataError when it is no number
    static std::string ConvertNumberToAlphaNumeric(std::int64_t number);

    [[nodiscard]] bool IsNewVersion() const;
    bool CheckUpdateAplication();  // true once after an update

    [[nodiscard]] bool hasMarker(std::string_view name) const;
    // Makes a file of this name with the present time, if there is none.
    void writeMarker(std::string_view name) const;

private:
    [[nodiscard]] Path file(std::string_view name) const { return m_folder / name; }

    Path m_folder;
    std::string m_appVersion;
    const Clock& m_clock;
    CrashReports& m_crashes;
    std::string m_installId;
    std::int64_t m_shortUserId = -1;
};
