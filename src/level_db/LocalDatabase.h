#pragma once

#include "ChildProgram.h"
#include "SqlConnection.h"

#include <optional>

// A database server of one's own, for somebody who works alone and for tests. Its data and its
// socket lie in one folder that nobody else can enter. The server ends with this object. A folder
// is for one of them at a time.
class LocalDatabase {
public:
    // `forThisRun` is quicker, as it needn't outlive a loss of power.
    enum class Lasts { forGood, forThisRun };
    // Waits until it answers. Throws DataError with what the server said when it doesn't.
    explicit LocalDatabase(
        const Path& folder, Lasts lasts = Lasts::forGood, std::vector<std::string> options = {});
    void keepRunning();  // starts it again when something has ended it; call it now and then

    [[nodiscard]] const DatabaseServer& server() const { return m_server; }

private:
    // An open folder. However deep it lies, its files have short paths through it, in this program
    // alone: the path of a socket may have no more than 107 letters.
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
