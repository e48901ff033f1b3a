#pragma once

#include "device/CrashReports.h"

#include <string>
#include <vector>

// Keeps what was reported.
struct RecordedReports : CrashReports {
    [[nodiscard]] std::string status() const override { return "available"; }
    void log(std::string_view line) override { lines.emplace_back(line); }
    void reportException(std::string_view message) override { exceptions.emplace_back(message); }
    void setKey(std::string_view, std::string_view) override {}
    void setUser(std::string_view) override {}
    void logEvent(std::string_view name, const std::vector<Parameter>&) override {
        events.emplace_back(name);
    }
    std::vector<std::string> lines, exceptions, events;
};
