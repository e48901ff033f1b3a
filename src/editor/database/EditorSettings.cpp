#include "database/EditorSettings.h"

#include "data/SecretFile.h"

#include <fmt/format.h>

EditorSettings readEditorSettings(const Path& file) {
    if (!isThere(file)) return {};
    const std::optional<std::string> text = readTextFile(file);
    if (!text) throw DataError(fmt::format("{}: can't be read", file.string()));
    return readRecord<EditorSettings>(*text, file.string(), {.knownOnly = true, .context = &secretFile});
}
