#pragma once

#include "data/FileMap.h"
#include "files/Files.h"

#include <deque>
#include <string>
#include <variant>
#include <vector>

class Worker;

// Takes reports of what went wrong on a player's device, and events that tell what players do. A service of
// the device receives them, or the local files below.
class CrashReports {
public:
    virtual ~CrashReports() = default;

    // The state of the service: empty while it is still starting, then "available", or the reason why
    // it isn't.
    [[nodiscard]] virtual std::string status() const = 0;

    // Adds a line to the log. The last lines are sent along with a report.
    virtual void log(std::string_view line) = 0;
    virtual void reportException(std::string_view message) = 0;  // for errors after which the program goes on
    virtual void setKey(std::string_view name, std::string_view value) = 0;
    virtual void setUser(std::string_view id) = 0;

    struct Parameter {
        std::string name;
        std::variant<std::int64_t, double, std::string> value;
    };
    virtual void logEvent(std::string_view name, const std::vector<Parameter>& parameters) = 0;
    void logEvent(std::string_view name) { logEvent(name, {}); }
};

// Writes reports to a file on this machine, the newest last, and events as lines of JSON to another one
// beside it. Neither grows beyond `largest` bytes: a full file gets the ending ".old", and a new one begins.
class LocalCrashReports : public CrashReports {
public:
    explicit LocalCrashReports(Path file, std::size_t largest = 1 << 20)
        : m_file(std::move(file)), m_largest(largest) {}
    // Lets the worker write events. Without one they are written at once.
    void writeEventsOn(Worker& worker) { m_worker = &worker; }

    [[nodiscard]] std::string status() const override { return "available"; }
    void log(std::string_view line) override;
    void reportException(std::string_view message) override;
    void setKey(std::string_view name, std::string_view value) override;
    void setUser(std::string_view id) override { setKey("user", id); }
    void logEvent(std::string_view name, const std::vector<Parameter>& parameters) override;
    using CrashReports::logEvent;

private:
    Path m_file;
    std::size_t m_largest;
    Worker* m_worker = nullptr;
    std::deque<std::string> m_lines;
    FileMap<std::string, std::string> m_keys;
};
