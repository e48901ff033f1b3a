#pragma once

#include "data/Json.h"
#include "device/CrashReports.h"
#include "files/Files.h"

// Small settings beside the player's state: ids, counters, tokens. Each change is saved at once.
class VantrelPrefs {
public:
    VantrelPrefs(const Path& folder, CrashReports& crashes);  // a damaged file costs its contents only

    [[nodiscard]] bool HasKey(const std::string& key) const { return m_dictionary.contains(key); }
    // The default also where the stored value is of another kind.
    [[nodiscard]] std::int64_t Get(const std::string& key, std::int64_t otherwise) const;
    [[nodiscard]] std::string Get(const std::string& key, const std::string& otherwise) const;
    bool Set(const std::string& key, std::int64_t value) { return set(key, value); }
    bool Set(const std::string& key, const std::string& value) { return set(key, value); }

private:
    bool set(const std::string& key, Json value);
    Path m_prefsPath;
    Json m_dictionary = Json::object();
};
