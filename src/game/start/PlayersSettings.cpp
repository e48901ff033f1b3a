/*
 * Reads a settings file, checks its servers and keys against fixed lists of names, and fills what
 * it lacks from the released settings if their path is given. Values in the file itself win.
 */
#include "start/PlayersSettings.h"

#include <fmt/ranges.h>

namespace {

// The servers and keys that settings may name. `framework/net/README.md` tells what each is for.
constexpr std::string_view servers[] = {"content", "game", "backOffice", "push", "prediction", "invitation",
    "support", "store", "help", "terms", "privacy"},
                           keys[] = {"game", "backOffice", "backOfficeSalt", "push", "prediction"};

void refuseOthers(const Path& file, std::string_view member, const FileMap<std::string, std::string>& given,
    std::span<const std::string_view> known) {
    // The first unknown name throws, so a misspelt one is reported with the known names instead of
    // being ignored.
    for (const auto& [name, value] : given)
        if (std::ranges::find(known, name) == known.end())
            throw DataError(fmt::format("{}: {} has no member '{}'; there are {}", file.string(), member,
                name, fmt::join(known, ", ")));
}

void addMissing(FileMap<std::string, std::string>& own, const FileMap<std::string, std::string>& others) {
    // A name that is present with an empty value counts as given and is kept.
    for (const auto& [name, value] : others)
        if (!own.contains(name)) own[name] = value;
}

}  // namespace

Settings readPlayersSettings(const Path& file, const Path& released) {
    Settings settings = readSettings(file);
    refuseOthers(file, "servers", settings.servers, servers);
    refuseOthers(file, "keys", settings.keys, keys);
    if (released.empty()) return settings;
    // The released file passes the same checks, so a wrong name in it throws too.
    const Settings program = readPlayersSettings(released);
    addMissing(settings.servers, program.servers);
    addMissing(settings.keys, program.keys);
    if (settings.storeId.empty()) settings.storeId = program.storeId;
    return settings;
}
