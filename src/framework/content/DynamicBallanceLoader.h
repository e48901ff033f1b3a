#pragma once

#include "content/ContentServices.h"

// A version of three numbers; the first that differs decides.
struct VersionInt {
    int BuildId = 0, Major = 0, Minor = 0;
    static std::optional<VersionInt> fromText(std::string_view text);
    friend auto operator<=>(const VersionInt&, const VersionInt&) = default;
};

// Balance files that are newer than the program (remote configuration). Each replaces the built-in text of
// the same key.
//
// The pack on the server is scrambled; here it lies unpacked in a folder, which a newer pack replaces as a
// whole. The game starts with the last pack and doesn't wait for the server's answer. Once the server has no
// pack any more, the game deletes its own.
class DynamicBallanceLoader : public Tracked {
public:
    // The version of the balance that ships with the program, unless a file beside it says another.
    static constexpr std::string_view VersionString = "0.0.1150";

    // The downloaded files by their keys, and the function that takes all of them at once.
    using Files = std::map<std::string, Bytes>;
    using Register = std::function<void(Files)>;
    // Whether this program can use a downloaded text.
    using Judge = std::function<bool(const std::string& key, const Bytes& content)>;
    // The constructor deletes a downloaded balance that isn't newer than the program's own. So the loader has
    // to be made before anybody reads balance texts. One that another version of the program has installed
    // holds until it has been fetched anew.
    DynamicBallanceLoader(
        ContentServices services, Register take, Judge canUse = {}, std::string appVersion = {});

    void check();  // asks the server for another pack, now and again every day
    [[nodiscard]] bool checking() const { return m_services.routines.running(m_check); }
    [[nodiscard]] Path GetUnzipedPath() const { return m_services.writable / "DynamicBalance"; }
    [[nodiscard]] std::optional<std::string> ReadDynamicBallanceVersionInWritableDirectory() const;
    Event<> OnChange;  // raised when another pack has been installed, or the last one deleted

private:
    Routine ask();
    [[nodiscard]] bool mayLackSomething() const;
    void endSwap();
    void drop();
    void takeBack();
    bool install(std::span<const std::uint8_t> stored, std::string_view version) const;
    void unpack(std::span<const std::uint8_t> stored) const;
    void keepWhatCanBeUsed(const Path& fresh) const;
    void updateBallance() const;
    [[nodiscard]] std::string shippedVersionText() const;
    [[nodiscard]] VersionInt shippedVersion() const;
    [[nodiscard]] VersionInt installedVersion() const;
    [[nodiscard]] Path oldFolder() const { return m_services.writable / "DynamicBalance_old"; }
    [[nodiscard]] std::string thisProgram() const { return m_appVersion + " " + shippedVersionText(); }
    [[nodiscard]] Path versionFile() const { return m_services.writable / "DynamicBalance_version.txt"; }

    ContentServices m_services;
    Register m_take;
    Judge m_canUse;
    std::string m_appVersion;
    RoutineId m_check = RoutineId::none;
};

// The form in which the pack travels: its length, then the zip with every word scrambled. Throws DataError
// when the zip is shorter than that length.
Bytes packFromStoredForm(std::span<const std::uint8_t> stored);
Bytes packToStoredForm(Bytes zip);
// Texts inside the pack are scrambled byte by byte; doing it twice gives them back. Files with ".bytes" in
// their names stay plain.
void scrambleFile(std::string_view name, Bytes& content);
