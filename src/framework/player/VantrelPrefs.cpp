/*
 * Holds a JSON object in memory and writes it whole to one file after a change. Reading a value
 * touches memory only; Set changes it and at once runs the function that saving() returns. That
 * function carries its own text and shares the contents, so it can outlive the VantrelPrefs
 * object. The mutex guards only the writing: noting, reading and calling saving() need one thread,
 * or a lock outside.
 */
#include "player/VantrelPrefs.h"

#include "data/Json.h"
#include "device/CrashReports.h"

#include <mutex>

struct VantrelPrefs::Contents {
    Json values = Json::object();
    int changes = 0;

    // These members are for saving, which may happen on any thread. `written` keeps older values from
    // replacing newer ones.
    Path path;
    std::mutex mutex = {};
    int written = 0;
};

VantrelPrefs::VantrelPrefs(const Path& folder, CrashReports& crashes)
    : m_contents(std::make_shared<Contents>()) {
    m_contents->path = folder / "Vars";
    try {
        const std::optional<std::string> text = readTextFileOrThrow(m_contents->path);
        if (!text) return;
        Json read = parseJson(*text, "Vars");
        if (!read.is_object()) throw DataError("Vars holds no object");
        // Replaced only after the checks, so that a damaged file leaves the empty object that the
        // lookups need.
        m_contents->values = std::move(read);
    } catch (const DataError& error) {
        crashes.log(error.what());
        crashes.reportException("Unable to parse Vantrel prefs file");
        setAside(m_contents->path);
    }
}

bool VantrelPrefs::HasKey(const std::string& key) const { return m_contents->values.contains(key); }

std::int64_t VantrelPrefs::Get(const std::string& key, std::int64_t otherwise) const {
    const Json& values = m_contents->values;
    const auto found = values.find(key);
    return found != values.end() && found->is_number_integer() ? found->get<std::int64_t>() : otherwise;
}

std::string VantrelPrefs::Get(const std::string& key, const std::string& otherwise) const {
    const Json& values = m_contents->values;
    const auto found = values.find(key);
    return found != values.end() && found->is_string() ? found->get<std::string>() : otherwise;
}

bool VantrelPrefs::Set(const std::string& key, std::int64_t value) {
    note(key, value);
    // When this fails, the value stays in memory and goes out with the next save that succeeds.
    return saving()();
}

bool VantrelPrefs::Set(const std::string& key, const std::string& value) {
    m_contents->values[key] = value;
    return saving()();
}

void VantrelPrefs::note(const std::string& key, std::int64_t value) { m_contents->values[key] = value; }

std::function<bool()> VantrelPrefs::saving() {
    // The text is made now, on the caller's thread, so later changes can't disturb it. Invalid
    // UTF-8 is replaced, where dump would otherwise throw.
    return [file = m_contents, change = ++m_contents->changes,
               text = m_contents->values.dump(-1, ' ', false, Json::error_handler_t::replace)] {
        const std::lock_guard lock(file->mutex);
        // If change 2 was written first, change 1 finds 1 <= 2 and counts as saved, since the
        // newer text came from later values.
        if (change <= file->written) return true;
        if (!replaceFile(file->path, text)) return false;
        file->written = change;
        return true;
    };
}
