#include "Languages.h"

#include "data/Digest.h"
#include "data/Json.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

std::int32_t hashOf(std::string_view text) { return static_cast<std::int32_t>(murmur3(bytesOf(text), 564)); }

}  // namespace

Languages::Languages(const Path& content) {
    const Path folder = content / "language";
    if (!std::filesystem::exists(folder)) return;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        const std::vector<std::string> lines = splitLines(readTextFile(entry.path()).value_or(""));
        if (lines.empty()) continue;
        const std::vector<std::string> columns = split(lines[0], '\t');
        m_own = columns[0];
        for (const std::string& column : columns)
            if (std::ranges::find(m_languages, column) == m_languages.end()) m_languages.push_back(column);
        for (std::size_t i = 1; i < lines.size(); ++i) {
            std::vector<std::string> cells = split(lines[i], '\t');
            cells[0] = replaceEach(cells[0], "\\n", "\n");  // a line can't hold a line break itself
            if (cells[0].empty()) continue;
            Row& row = m_rows[hashOf(cells[0])];
            if (!row.english.empty() && row.english != cells[0])
                throw DataError(
                    fmt::format("language: '{}' and '{}' have the same hash; word one of them differently",
                        row.english, cells[0]));
            row.english = cells[0];
            for (std::size_t c = 1; c < cells.size() && c < columns.size(); ++c)
                if (!cells[c].empty()) row.translations[columns[c]] = cells[c];
        }
    }
}

std::map<Path, Bytes> Languages::files() const {
    std::map<Path, Bytes> files;
    if (m_languages.empty()) return files;
    ByteWriter table;
    for (const auto& [hash, row] : m_rows) table.i32(hash);
    files["Language/LocalizationHash"] = table.take();
    for (const std::string& language : m_languages) {
        std::string lines;
        for (const auto& [hash, row] : m_rows)
            lines += (row.translations.contains(language) ? row.translations.at(language) : "") + "\n";
        files[Path("Language") / language] = {lines.begin(), lines.end()};
    }
    return files;
}

std::string Languages::lacking(std::string_view english) const {
    const auto row = m_rows.find(hashOf(english));
    std::string result;
    for (const std::string& language : m_languages)
        if (language != m_own && (row == m_rows.end() || !row->second.translations.contains(language)))
            result += ", " + language;
    return result;
}

std::vector<std::string> Languages::faults() const {
    std::vector<std::string> result;
    for (const auto& [hash, row] : m_rows)
        if (const std::string missing = lacking(row.english); !missing.empty())
            result.push_back(fmt::format("language: '{}' has no{}", row.english, missing.substr(1)));
    return result;
}
