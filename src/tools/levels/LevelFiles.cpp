#include "LevelFiles.h"

#include "OwnFolders.h"
#include "PowerUpSheet.h"
#include "data/Json.h"
#include "design/LevelGroups.h"
#include "design/LevelPicture.h"
#include "packs/Zip.h"
#include "text/Text.h"

#include <fmt/format.h>

Level readLevelText(std::string_view text, std::string_view source) {
    static const std::vector<PowerUp> powerUps = readPowerUps(contentFolder() / "balance");
    return readLevelPicture(text, source, powerUps);
}

std::vector<PublishedLevel> publishedLevels(const Path& path) {
    const Zip zip(path);
    const auto list = [&](const char* member) {
        return std::string(textOf(zip.read(member).value_or(Bytes())));
    };
    std::vector<PublishedLevel> levels;
    for (int type = 0; const LevelGroup& lists : levelGroups) {
        const std::string difficulties = list(lists.diff);
        int number = 0;
        for (const std::string& name : splitLines(list(lists.desc))) {
            const std::optional<Bytes> text = zip.read(name + ".json");
            if (!text) throw DataError(fmt::format("{}: {} is listed and missing", path.string(), name));
            const auto place = static_cast<std::size_t>(number++);
            const bool hard = place < difficulties.size() && difficulties[place] != '0';
            levels.push_back({name, type, number, hard, std::string(textOf(*text))});
        }
        ++type;
    }
    return levels;
}

std::optional<PublishedLevel> publishedLevelNamed(const std::string& asked) {
    const std::size_t colon = asked.rfind(".zip:");
    if (asked.ends_with(".zip"))
        throw DataError(fmt::format("{0} has many levels: {0}:21 is one of them", asked));
    if (colon == asked.npos) return std::nullopt;
    const std::string zip = asked.substr(0, colon + 4), which = asked.substr(colon + 5);
    for (PublishedLevel& level : publishedLevels(zip))
        if (level.name == which || (level.type == 0 && std::to_string(level.number) == which))
            return std::move(level);
    throw DataError(fmt::format("{} has no level {}", zip, which));
}
