#include "database/EditorSettings.h"

#include <fmt/format.h>

EditorSettings readEditorSettings(const Path& file) {
    std::error_code none;
    if (!std::filesystem::exists(file, none)) return {};
    const std::optional<std::string> text = readTextFile(file);
    if (!text) throw DataError(fmt::format("{}: can't be read", file.string()));
    return readRecord<EditorSettings>(*text, file.string(), {.knownOnly = true});
}
