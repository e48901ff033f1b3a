#pragma once

#include "ChildProgram.h"
#include "SqlConnection.h"

#include <optional>

// A database server of one's own, for somebody who works alone and for tests. Its data and its socket lie in one folder, that
// nobody else can enter; it ends with this object.
class LocalDatabase {
public:
    enum class Lasts {
        forGood,
        forThisRun
    };  // the second is quicker: nothing has to outlive a loss of power
    // Waits until it answers. Throws DataError with what the server said when it doesn't.
    explicit LocalDatabase(const Path& folder, Lasts lasts = Lasts::forGood);

    [[nodiscard]] const DatabaseServer& server() const { return m_server; }

private:
    [[nodiscard]] std::vector<std::string> command(const Path& data, Lasts lasts) const;
    void makeData(const Path& data, Lasts lasts) const;
    [[noreturn]] void fail() const;

    Path m_folder;
    DatabaseServer m_server;
    std::optional<ChildProgram> m_program;
};
