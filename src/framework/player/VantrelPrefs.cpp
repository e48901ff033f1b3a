#include "player/VantrelPrefs.h"

VantrelPrefs::VantrelPrefs(const Path& folder, CrashReports& crashes)
    : m_file(std::make_shared<File>(folder / "Vars")) {
    try {
        const std::optional<std::string> text = readTextFileOrThrow(m_file->path);
        if (!text) return;
        Json read = parseJson(*text, "Vars");
        if (!read.is_object()) throw DataError("Vars holds no object");
        m_dictionary = std::move(read);
    } catch (const DataError& error) {
        crashes.log(error.what());
        crashes.reportException("Unable to parse Vantrel prefs file");
        setAside(m_file->path);
    }
}

std::int64_t VantrelPrefs::Get(const std::string& key, std::int64_t otherwise) const {
    const auto found = m_dictionary.find(key);
    return found != m_dictionary.end() && found->is_number_integer() ? found->get<std::int64_t>() : otherwise;
}

std::string VantrelPrefs::Get(const std::string& key, const std::string& otherwise) const {
    const auto found = m_dictionary.find(key);
    return found != m_dictionary.end() && found->is_string() ? found->get<std::string>() : otherwise;
}

bool VantrelPrefs::set(const std::string& key, Json value) {
    m_dictionary[key] = std::move(value);
    return saving()();
}

std::function<bool()> VantrelPrefs::saving() {
    return [file = m_file, change = ++m_changes,
               text = m_dictionary.dump(-1, ' ', false, Json::error_handler_t::replace)] {
        const std::lock_guard lock(file->mutex);
        if (change <= file->written) return true;
        if (!replaceFile(file->path, text)) return false;
        file->written = change;
        return true;
    };
}
