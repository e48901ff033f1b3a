#include "Languages.h"

#include "data/Json.h"
#include "player/MurMurHash3.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

Languages::Languages(const Path& content) {
    for (const auto& [folder, languages] :
        {std::pair(content / "language", &m_written), {content / "language/translations", &m_translated}})
        if (std::filesystem::exists(folder))
            for (const auto& entry : std::filesystem::directory_iterator(folder))
                if (entry.path().extension() == ".tsv")
                    read(entry.path(), *languages, languages == &m_translated);
}

void Languages::read(const Path& file, std::set<std::string>& languages, bool translated) {
    const std::vector<std::string> lines = splitLines(readTextFile(file).value_or(""));
    if (lines.empty()) return;
    const bool dialog = file.filename().string().starts_with("story-");
    const std::vector<std::string> columns = split(lines[0], '\t');
    if (!m_own.empty() && columns[0] != m_own)
        throw DataError(fmt::format(
            "{}: its first column is '{}', not '{}'", file.filename().string(), columns[0], m_own));
    m_own = columns[0];
    languages.insert(columns.begin() + 1, columns.end());
    languages.erase(m_own);  // English isn't a translation: its file only has better words for some texts
    for (std::size_t i = 1; i < lines.size(); ++i) {
        std::vector<std::string> cells = split(lines[i], '\t');
        cells[0] = replaceEach(cells[0], "\\n", "\n");  // a line can't hold a line break itself
        if (cells[0].empty()) continue;
        Row& row = m_rows[MurMurHash3::GetHash(cells[0])];
        if (!row.english.empty() && row.english != cells[0])
            throw DataError(
                fmt::format("language: '{}' and '{}' have the same hash; word one of them differently",
                    row.english, cells[0]));
        row.english = cells[0];
        row.written |= !translated;
        row.dialog &= translated || dialog;
        for (std::size_t c = 1; c < cells.size() && c < columns.size(); ++c)
            if (!cells[c].empty()) row.translations[columns[c]] = cells[c];
    }
}

std::map<Path, Bytes> Languages::files() const {
    std::map<Path, Bytes> files;
    if (m_own.empty()) return files;
    ByteWriter table;
    for (const auto& [hash, row] : m_rows) table.i32(hash);
    files["Language/LocalizationHash"] = table.take();
    std::set<std::string> languages{m_own};
    languages.insert(m_written.begin(), m_written.end());
    languages.insert(m_translated.begin(), m_translated.end());
    for (const std::string& language : languages) {
        std::string lines;
        for (const auto& [hash, row] : m_rows)
            lines += (row.translations.contains(language) ? row.translations.at(language) : "") + "\n";
        files[Path("Language") / language] = {lines.begin(), lines.end()};
    }
    return files;
}

std::map<std::string, std::string> Languages::translations(std::string_view english) const {
    const auto row = m_rows.find(MurMurHash3::GetHash(english));
    return row == m_rows.end() ? std::map<std::string, std::string>() : row->second.translations;
}

std::string Languages::lacking(std::string_view english, const std::set<std::string>& languages) const {
    const std::map<std::string, std::string> has = translations(english);
    std::string result;
    for (const std::string& language : languages)
        if (!has.contains(language)) result += ", " + language;
    return result;
}

std::string Languages::lacking(std::string_view english) const { return lacking(english, m_written); }

std::string Languages::untranslated(std::string_view english) const { return lacking(english, m_translated); }

std::vector<std::string> Languages::faults() const {
    std::vector<std::string> result;
    for (const auto& [hash, row] : m_rows)
        if (const std::string missing = lacking(row.english); row.written && !missing.empty())
            result.push_back(fmt::format("language: '{}' has no{}", row.english, missing.substr(1)));
    return result;
}

std::vector<std::string> Languages::leftToDo() const {
    std::vector<std::string> result;
    for (const auto& [hash, row] : m_rows)
        if (!row.written)
            result.push_back(fmt::format("language: '{}' is translated, and nobody says it", row.english));
        else if (const std::string missing = untranslated(row.english); !row.dialog && !missing.empty())
            result.push_back(fmt::format("language: '{}' has no{}", row.english, missing.substr(1)));
    return result;
}
