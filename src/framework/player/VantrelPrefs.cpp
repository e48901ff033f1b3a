#include "player/VantrelPrefs.h"

VantrelPrefs::VantrelPrefs(const Path& folder, CrashReports& crashes) : m_prefsPath(folder / "Vars") {
    try {
        const std::optional<std::string> text = readTextFileOrThrow(m_prefsPath);
        if (!text) return;
        Json read = parseJson(*text, "Vars");
        if (!read.is_object()) throw DataError("Vars holds no object");
        m_dictionary = std::move(read);
    } catch (const DataError& error) {
        crashes.log(error.what());
        crashes.reportException("Unable to parse Vantrel prefs file");
        setAside(m_prefsPath);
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
    return replaceFile(m_prefsPath, m_dictionary.dump(-1, ' ', false, Json::error_handler_t::replace));
}
