#pragma once

#include "files/Files.h"

#include <stdexcept>
#include <string>

#include <stdlib.h>

// A new, empty folder. It is removed together with this object.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string pattern = (std::filesystem::temp_directory_path() / "quorb-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("no temporary folder: " + pattern);
        m_path = pattern;
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { removeAll(m_path); }

    [[nodiscard]] const Path& path() const { return m_path; }
    [[nodiscard]] Path operator/(std::string_view name) const { return m_path / name; }

private:
    Path m_path;
};

// Copies a player's folder as it is at this moment, even while a game goes on writing: a file that is renamed
// meanwhile is copied under its new name, or not at all.
inline void copyFolder(const Path& from, const Path& to) {
    std::filesystem::create_directories(to);
    for (const auto& entry : std::filesystem::directory_iterator(from)) {
        const Path copy = to / entry.path().filename();
        std::error_code error;
        if (entry.is_directory(error))
            copyFolder(entry.path(), copy);
        else
            std::filesystem::copy_file(
                entry.path(), copy, std::filesystem::copy_options::overwrite_existing, error);
        if (error && error != std::errc::no_such_file_or_directory)
            throw std::filesystem::filesystem_error("not copied", entry.path(), copy, error);
    }
}
