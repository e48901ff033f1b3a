#include "database/DatabaseStore.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr int groupSize = 10;

LevelStore::Version versionOf(const ConfigData& config) {
    return {.file = config.filename,
        .title = config.title.empty() ? config.date : config.title,
        .lookOnly = config.published == 1 || config.approved == 1};
}

}  // namespace

DatabaseStore::DatabaseStore(LevelsDb& levels) : m_levels(levels) {
    m_levels.OnDataReloaded.connect(*this, [this] { OnDataReloaded(); });
}

std::vector<std::string> DatabaseStore::kinds() const {
    return {"Normal", "Legendary", "Event X Stage 1", "Event X Stage 2", "Event X Stage 3"};
}

std::vector<LevelStore::GroupInfo> DatabaseStore::groups(int kind) const {
    std::vector<GroupInfo> groups;
    int first = 1;
    for (const auto& [id, count] : m_levels.GetGroupsInfoOfType(kind)) {
        GroupInfo& group = groups.emplace_back();
        group.name = fmt::format("{}-{}", first, first + count - 1);
        first += count;
        for (const LevelData& level : m_levels.GetLevelsForGroup(id, kind)) {
            std::vector<ConfigData> configs =
                m_levels.GetConfigurationsForLevelFromDatabase(level.id, kind).configs;
            if (configs.empty()) continue;  // there is nothing to open
            std::ranges::stable_sort(configs, std::greater(), &ConfigData::current);
            LevelInfo& info = group.levels.emplace_back(LevelInfo{level.id, level.name, {}});
            std::ranges::transform(configs, std::back_inserter(info.versions), versionOf);
        }
    }
    return groups;
}

LevelStore::Stored DatabaseStore::open(const std::string& file, int variation) {
    LevelsDb::LoadedText loaded = m_levels.LoadLevelJsonDataFromFile(file, variation);
    return {.failed = !loaded.read, .text = std::move(loaded.text)};
}

std::string DatabaseStore::save(const std::string& file, int variation, const std::string& text) {
    return m_levels.SaveLevelDataToFile(text, file, variation) ? "" : "the database doesn't take it";
}

std::optional<LevelStore::Version> DatabaseStore::add(int kind) {
    const std::vector<::GroupInfo> groups = m_levels.GetGroupsInfoOfType(kind);
    NewLevels added;
    LevelData level{.id = m_levels.getFreeUniqueLevelID(kind), .type = kind};
    if (groups.empty() || groups.back().levelsCount >= groupSize) {
        level.group_id = m_levels.getFreeUniqueGroupID();
        added.groups.push_back({level.group_id, std::to_string(level.group_id + 1), kind});
    } else {
        level.group_id = groups.back().id;
        level.order = groups.back().levelsCount;
    }
    added.configs.push_back({.id = m_levels.getFreeUniqueConfigID(),
        .level_id = level.id,
        .filename = LevelsDb::GenerateUID() + ".json",
        .current = 1,
        .type = kind,
        .date = dateText()});
    added.levels.push_back(level);
    if (!m_levels.AddGroupsLevelsConfigs(added)) return std::nullopt;
    return versionOf(added.configs.front());
}
