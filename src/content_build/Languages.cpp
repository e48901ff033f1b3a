#include "Languages.h"

#include "data/Digest.h"
#include "data/Json.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

std::map<Path, Bytes> buildLanguages(const Path& content) {
    std::map<Path, Bytes> files;
    const Path folder = content / "language";
    if (!std::filesystem::exists(folder)) return files;
    std::map<std::int32_t, std::pair<std::string, std::map<std::string, std::string>>> texts;
    std::vector<std::string> languages;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        const std::vector<std::string> lines = splitLines(readTextFile(entry.path()).value_or(""));
        if (lines.empty()) continue;
        const std::vector<std::string> columns = split(lines[0], '\t');
        for (const std::string& column : columns)
            if (std::ranges::find(languages, column) == languages.end()) languages.push_back(column);
        for (std::size_t i = 1; i < lines.size(); ++i) {
            std::vector<std::string> cells = split(lines[i], '\t');
            cells[0] = replaceEach(cells[0], "\\n", "\n");  // a line can't hold a line break itself
            if (cells[0].empty()) continue;
            auto& [key, translations] = texts[static_cast<std::int32_t>(murmur3(bytesOf(cells[0]), 564))];
            if (!key.empty() && key != cells[0])
                throw DataError(
                    fmt::format("language: '{}' and '{}' have the same hash; word one of them differently",
                        key, cells[0]));
            key = cells[0];
            for (std::size_t c = 1; c < cells.size() && c < columns.size(); ++c)
                if (!cells[c].empty()) translations[columns[c]] = cells[c];
        }
    }
    ByteWriter table;
    for (const auto& [hash, text] : texts) table.i32(hash);
    files["Language/LocalizationHash"] = table.take();
    for (const std::string& language : languages) {
        std::string lines;
        for (const auto& [hash, text] : texts)
            lines += (text.second.contains(language) ? text.second.at(language) : "") + "\n";
        files[Path("Language") / language] = {lines.begin(), lines.end()};
    }
    return files;
}
