#include "level/Level.h"
#include "model/LevelStore.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <sstream>

namespace {

constexpr std::array lists = {"LevelsDescriptor.txt", "LevelsLegendaryDescriptor.txt"};
constexpr int groupSize = 10;

}  // namespace

std::vector<std::string> FolderStore::names(int kind) const {
    std::istringstream list(readTextFile(m_folder / lists.at(static_cast<std::size_t>(kind))).value_or(""));
    std::vector<std::string> found;
    for (std::string name; list >> name;) found.push_back(name);
    return found;
}

std::optional<Path> FolderStore::pathOf(const std::string& file) const {
    const Path name(file);
    if (file.empty() || name.filename() != name || file == "." || file == "..") return std::nullopt;
    return m_folder / (file + ".json");
}

std::vector<LevelStore::GroupInfo> FolderStore::groups(int kind) const {
    std::vector<GroupInfo> groups;
    for (int number = 1; const std::string& name : names(kind)) {
        if ((number - 1) % groupSize == 0)
            groups.push_back({fmt::format("{}-{}", number, number + groupSize - 1), {}});
        groups.back().levels.push_back({number++, name, {{name, ""}}});
    }
    return groups;
}

LevelStore::Stored FolderStore::open(const std::string& file, int variation) {
    const std::optional<Path> path = pathOf(file);
    if (!path) return {.failed = true};
    std::error_code error;
    if (!std::filesystem::exists(*path, error)) return {.failed = static_cast<bool>(error)};
    std::optional<std::string> text = readTextFile(*path);
    if (!text || variation == 0) return {!text, std::move(text)};
    try {
        const auto variations =
            Level::FromJson(*text, file).levelVariations.value_or(std::vector<LevelVariation>());
        const auto place = static_cast<std::size_t>(variation - 1);
        if (place >= variations.size()) return {};
        return {false, variations[place].ToJson()};
    } catch (const DataError&) {
        return {.failed = true};
    }
}

// The others of a level's variations stay as they are.
std::string FolderStore::save(const std::string& file, int variation, const std::string& text) {
    const std::optional<Path> path = pathOf(file);
    if (!path) return fmt::format("'{}' is no name for a file", file);
    const Stored stored = open(file, 0);
    if (stored.failed) return "what was stored can't be read";
    try {
        Level level = Level::FromJson(text, file);
        if (stored.text) {
            const Level old = Level::FromJson(*stored.text, file);
            if (variation == 0) {
                level.levelVariations = old.levelVariations;
            } else {
                const LevelVariation changed = LevelVariation::FromLevel(level);
                level = old;
                if (!level.levelVariations) level.levelVariations.emplace();
                const auto count = static_cast<std::size_t>(variation);
                if (level.levelVariations->size() < count) level.levelVariations->resize(count, changed);
                (*level.levelVariations)[count - 1] = changed;
            }
        } else if (variation != 0) {
            return "there is no level yet of which it could be a variation";
        }
        return level.Save(*path) ? "" : "the folder can't be written";
    } catch (const DataError& error) {
        return error.what();
    }
}

std::optional<LevelStore::Version> FolderStore::add(int kind) {
    std::vector<std::string> all = names(kind);
    std::string name;
    for (std::size_t number = all.size() + 1;
         name.empty() || std::filesystem::exists(*pathOf(name)) || std::ranges::find(all, name) != all.end();
         ++number)
        name = fmt::format("{}-{}", kind == 0 ? "level" : "legendary", number);
    all.push_back(name);
    const std::string list = fmt::format("{}\n", fmt::join(all, "\n"));
    if (!replaceFile(m_folder / lists.at(static_cast<std::size_t>(kind)), list)) return std::nullopt;
    return Version{name, ""};
}
