#pragma once

#include "ChildProgram.h"
#include "SqlConnection.h"

#include <optional>

// A database server on this machine, for people who work alone and for tests. Its data and its socket lie in
// one folder that no other user can enter. The server ends with this object. Only one LocalDatabase can use a
// folder at a time.
class LocalDatabase {
public:
    // `forThisRun` is faster, but its data don't survive a loss of power.
    enum class Lasts { forGood, forThisRun };
    // Waits until the server answers. If it doesn't start, throws DataError with the server's messages.
    explicit LocalDatabase(
        const Path& folder, Lasts lasts = Lasts::forGood, std::vector<std::string> options = {});
    void keepRunning();  // starts the server again if it has ended; to be called now and then

    [[nodiscard]] const DatabaseServer& server() const { return m_server; }

private:
    // An open folder, through which its files have short paths, however deep it lies. This is for the
    // socket, whose path may have no more than 107 letters. The paths are only valid in this program.
    class Entrance {
    public:
        explicit Entrance(const Path& folder);
        ~Entrance();
        Entrance(const Entrance&) = delete;
        Entrance& operator=(const Entrance&) = delete;
        [[nodiscard]] Path operator/(const char* name) const;

    private:
        const int m_number;
    };

    void endAnyBefore() const;
    void start();
    [[nodiscard]] std::vector<std::string> command(const Path& data) const;
    void makeData(const Path& data) const;
    [[noreturn]] void fail() const;

    const Path m_folder;
    const Entrance m_entrance;
    const Lasts m_lasts;
    const std::vector<std::string> m_options;  // further options of the server's own
    DatabaseServer m_server;
    std::optional<ChildProgram> m_program;
};
