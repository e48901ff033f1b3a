#pragma once

#include "data/Json.h"
#include "device/CrashReports.h"
#include "files/Files.h"

#include <memory>
#include <mutex>

// Small settings beside the player's state: ids, counters, tokens. Each change is saved at once. What changes all the time is
// noted, and another thread may save it:
//
//     prefs.note("SEQUENTIAL_REPORT_ID", ++number);
//     worker.start(prefs.saving());
class VantrelPrefs {
public:
    VantrelPrefs(const Path& folder, CrashReports& crashes);  // a damaged file costs its contents only

    [[nodiscard]] bool HasKey(const std::string& key) const { return m_dictionary.contains(key); }
    // The default also where the stored value is of another kind.
    [[nodiscard]] std::int64_t Get(const std::string& key, std::int64_t otherwise) const;
    [[nodiscard]] std::string Get(const std::string& key, const std::string& otherwise) const;
    bool Set(const std::string& key, std::int64_t value) { return set(key, value); }
    bool Set(const std::string& key, const std::string& value) { return set(key, value); }

    void note(const std::string& key, std::int64_t value) { m_dictionary[key] = value; }
    [[nodiscard]] std::function<bool()> saving();  // of what is there now, wherever and whenever it is called

private:
    // What is older never takes the place of what is newer.
    struct File {
        Path path;
        std::mutex mutex = {};
        int written = 0;
    };
    bool set(const std::string& key, Json value);
    std::shared_ptr<File> m_file;
    int m_changes = 0;
    Json m_dictionary = Json::object();
};
