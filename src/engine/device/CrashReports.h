#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <deque>
#include <string>

// Where the program tells what went wrong in a player's hands. A service of the device stands behind it, or the local
// form below.
class CrashReports {
public:
    virtual ~CrashReports() = default;

    // Empty while the service still checks what it needs; then "available", or why it isn't.
    [[nodiscard]] virtual std::string status() const = 0;

    virtual void log(std::string_view line) = 0;                 // the last ones go along with a report
    virtual void reportException(std::string_view message) = 0;  // the program goes on
    virtual void setKey(std::string_view name, std::string_view value) = 0;
    virtual void setUser(std::string_view id) = 0;
};

// Writes reports to a file on this machine, the newest last. The file never grows beyond `largest` bytes.
class LocalCrashReports : public CrashReports {
public:
    explicit LocalCrashReports(Path file, std::size_t largest = 256 << 10)
        : m_file(std::move(file)), m_largest(largest) {}

    [[nodiscard]] std::string status() const override { return "available"; }
    void log(std::string_view line) override;
    void reportException(std::string_view message) override;
    void setKey(std::string_view name, std::string_view value) override;
    void setUser(std::string_view id) override { setKey("user", id); }

private:
    Path m_file;
    std::size_t m_largest;
    std::deque<std::string> m_lines;
    FileMap<std::string, std::string> m_keys;
};
