#pragma once

#include "files/Files.h"

#include <memory>
#include <string>

class CrashReports;

// Small settings beside the player's state: ids, counters, tokens. Each change is saved at once. A
// value that changes all the time is only noted, and another thread may save it:
//
//     prefs.note("SEQUENTIAL_REPORT_ID", ++number);
//     worker.start(prefs.saving());
class VantrelPrefs {
public:
    VantrelPrefs(const Path& folder, CrashReports& crashes);  // a damaged file costs its contents only

    [[nodiscard]] bool HasKey(const std::string& key) const;
    // Returns `otherwise` also when the stored value is of another kind.
    [[nodiscard]] std::int64_t Get(const std::string& key, std::int64_t otherwise) const;
    [[nodiscard]] std::string Get(const std::string& key, const std::string& otherwise) const;
    bool Set(const std::string& key, std::int64_t value);
    bool Set(const std::string& key, const std::string& value);

    void note(const std::string& key, std::int64_t value);
    // Returns a function that saves the present values. It may be called at any later time, on any thread.
    [[nodiscard]] std::function<bool()> saving();

private:
    struct Contents;
    std::shared_ptr<Contents> m_contents;
};
