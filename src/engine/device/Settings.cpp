#include "device/Settings.h"

#include <algorithm>

std::string Settings::find(const FileMap<std::string, std::string>& map, std::string_view what) {
    const auto found =
        std::ranges::find(map, what, [](const auto& entry) -> std::string_view { return entry.first; });
    return found == map.end() ? std::string() : found->second;
}

Settings readSettings(const Path& file) {
    std::error_code none;
    if (!std::filesystem::exists(file, none)) return {};
    const std::optional<std::string> text = readTextFile(file);
    if (!text) throw DataError(fmt::format("{}: can't be read", file.string()));
    const Json json = parseJson(*text, file.string());
    const auto settings = recordFrom<Settings>(json, file.string());

    const auto refuseUnknown = [&](const Json& given, const Json& known, std::string_view where) {
        for (const auto& [name, value] : given.items())
            if (!known.contains(name))
                throw DataError(fmt::format("{}: there is no setting '{}{}'", file.string(), where, name));
    };
    const Json known = RecordWriter{RecordStyle{}}.write(Settings());
    refuseUnknown(json, known, "");
    if (json.contains("screen")) refuseUnknown(json["screen"], known["screen"], "screen.");
    if (settings.screen.width < 1 || settings.screen.height < 1)
        throw DataError(fmt::format("{}: screen: a screen of {} x {} shows nothing", file.string(),
            settings.screen.width, settings.screen.height));
    return settings;
}
