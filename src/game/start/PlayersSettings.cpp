#include "start/PlayersSettings.h"

#include <fmt/ranges.h>

namespace {

// `framework/net/README.md` tells what each is for.
constexpr std::string_view servers[] = {"content", "game", "backOffice", "push", "prediction", "invitation",
    "support", "store", "help", "terms", "privacy"},
                           keys[] = {"game", "backOffice", "backOfficeSalt", "push", "prediction"};

void refuseOthers(const Path& file, std::string_view member, const FileMap<std::string, std::string>& given,
    std::span<const std::string_view> known) {
    for (const auto& [name, value] : given)
        if (std::ranges::find(known, name) == known.end())
            throw DataError(fmt::format("{}: {} has no member '{}'; there are {}", file.string(), member,
                name, fmt::join(known, ", ")));
}

}  // namespace

Settings readPlayersSettings(const Path& file, const Path& released) {
    if (!released.empty()) (void)readPlayersSettings(released);  // whose slip it is
    Settings settings = readSettings(file, released);
    refuseOthers(file, "servers", settings.servers, servers);
    refuseOthers(file, "keys", settings.keys, keys);
    return settings;
}
