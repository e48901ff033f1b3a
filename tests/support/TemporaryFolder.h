#pragma once

#include "files/Files.h"

#include <stdexcept>
#include <string>

#include <stdlib.h>

// A folder of the test's own, gone with it.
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
