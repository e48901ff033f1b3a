#include "device/Settings.h"

#include "data/SecretFile.h"

std::string Settings::find(const FileMap<std::string, std::string>& map, std::string_view what) {
    const auto found = map.find(what);
    return found == map.end() ? std::string() : found->second;
}

Settings readSettings(const Path& file) {
    if (!isThere(file)) return {};
    const std::optional<std::string> text = readTextFile(file);
    if (!text) throw DataError(fmt::format("{}: can't be read", file.string()));
    const Json json = parseJson(*text, file.string());
    if (const auto language = json.find("language"); language != json.end() && language->is_string())
        if (!enumFromName<SystemLanguage>(language->get<std::string>())) {
            std::string known;
            for (const auto& [name, value] : enumEntries(SystemLanguage::Unknown))
                if (value != SystemLanguage::Unknown)
                    known += fmt::format("{}{}", known.empty() ? "" : ", ", name);
            throw DataError(fmt::format(
                "{}: language: there is no {}; it is one of {}", file.string(), language->dump(), known));
        }
    const auto settings =
        readRecord<Settings>(*text, file.string(), {.knownOnly = true, .context = &secretFile});
    constexpr int mostPoints = 16384;  // for width and height: no graphics card draws more
    const auto fits = [](int points) { return points >= 1 && points <= mostPoints; };
    if (!fits(settings.screen.width) || !fits(settings.screen.height))
        throw DataError(fmt::format("{}: screen: there is no screen of {} x {}; each side has 1 to {} points",
            file.string(), settings.screen.width, settings.screen.height, mostPoints));
    return settings;
}
