// The part of LevelsDb that answers from the copy of the tables.

#include "LevelsDb.h"

#include <algorithm>
#include <ranges>
#include <set>

namespace {

const std::vector<LevelData>& levelsOf(const auto& tables, int type) {
    static const std::vector<LevelData> none;
    const auto place = static_cast<std::size_t>(type);
    return place < tables.levels.size() ? tables.levels[place] : none;
}

auto groupsOf(const auto& tables, int type) {
    std::map<int, int> sizes;  // number of levels in each group, by the group's id
    for (const LevelData& level : levelsOf(tables, type)) ++sizes[level.group_id];
    return sizes;
}

// Whether one of the levels for which `concerns` is true has no published version.
bool lacksPublished(const auto& tables, int type, const auto& concerns) {
    std::set<int> published;
    for (const ConfigData& config : std::views::values(tables.configs))
        if (config.type == type && config.published == 1) published.insert(config.level_id);
    return std::ranges::any_of(levelsOf(tables, type),
        [&](const LevelData& level) { return concerns(level) && !published.contains(level.id); });
}

}  // namespace

std::optional<LevelData> LevelsDb::GetLevel(int id, int type) const {
    const auto known = tables();
    const std::vector<LevelData>& levels = levelsOf(*known, type);
    const auto found = std::ranges::find(levels, id, &LevelData::id);
    return found == levels.end() ? std::nullopt : std::optional(*found);
}

std::vector<LevelData> LevelsDb::GetLevelsForGroup(int group, int type) const {
    std::vector<LevelData> levels;
    const auto known = tables();
    std::ranges::copy_if(levelsOf(*known, type), std::back_inserter(levels),
        [&](const LevelData& level) { return level.group_id == group; });
    std::ranges::sort(levels, {}, &LevelData::id);
    return levels;
}

int LevelsDb::GetGroupsCountOfType(int type) const {
    return static_cast<int>(groupsOf(*tables(), type).size());
}

std::vector<GroupInfo> LevelsDb::GetGroupsInfoOfType(int type) const {
    std::vector<GroupInfo> groups;
    const auto known = tables();
    for (const auto& [id, size] : groupsOf(*known, type)) {
        const auto name = known->groups.find(id);
        groups.push_back({id, size, name == known->groups.end() ? "" : name->second});
    }
    return groups;
}

int LevelsDb::GetIndexOfGroup(int group, int type) const {
    const std::map<int, int> groups = groupsOf(*tables(), type);
    const auto found = groups.find(group);
    return found == groups.end() ? -1 : static_cast<int>(std::distance(groups.begin(), found));
}

bool LevelsDb::HaveUnpublishedLevelsInRange(int first, int last, int type) const {
    return lacksPublished(
        *tables(), type, [&](const LevelData& level) { return first <= level.id && level.id <= last; });
}

bool LevelsDb::HaveUnpublishedConfigurationsForGroup(int group, int type) const {
    return lacksPublished(*tables(), type, [&](const LevelData& level) { return level.group_id == group; });
}

std::optional<ConfigData> LevelsDb::GetConfiguration(int id) const {
    const auto known = tables();
    const auto found = known->configs.find(id);
    return found == known->configs.end() ? std::nullopt : std::optional(found->second);
}

std::optional<ConfigData> LevelsDb::GetConfigByFileName(std::string_view name) const {
    const auto known = tables();
    for (const ConfigData& config : std::views::values(known->configs))
        if (config.filename == name) return config;
    return std::nullopt;
}

LevelsDb::ListedConfigurations LevelsDb::GetConfigurationsForLevelFromDatabase(int level, int type) const {
    ListedConfigurations list{{}, "#", "Title"};
    const auto known = tables();
    for (const ConfigData& config : std::views::values(known->configs))  // the lowest id first
        if (config.level_id == level && config.type == type) list.configs.push_back(config);
    if (list.configs.size() < 2) return list;
    using enum LeveldDbSorting;
    const bool byDate = m_sorting == DateAscending || m_sorting == DateDescending;
    const bool lastFirst = m_sorting == IdAscending || m_sorting == DateAscending;
    if (byDate) std::ranges::stable_sort(list.configs, {}, &ConfigData::date);
    if (lastFirst) std::ranges::reverse(list.configs);
    (byDate ? list.title : list.number) += lastFirst ? " ↓" : " ↑";
    return list;
}

void LevelsDb::ToggleSortModeId() {
    using enum LeveldDbSorting;
    m_sorting = m_sorting == IdAscending ? IdDescending : IdAscending;
}

void LevelsDb::ToggleSortModeDate() {
    using enum LeveldDbSorting;
    m_sorting = m_sorting == DateAscending ? DateDescending : DateAscending;
}

int LevelsDb::getFreeUniqueLevelID(int type) const {
    int last = 0;
    const auto known = tables();
    for (const LevelData& level : levelsOf(*known, type)) last = std::max(last, level.id);
    return last + 1;
}

int LevelsDb::getFreeUniqueConfigID() const {
    const auto known = tables();
    return known->configs.empty() ? 1 : known->configs.rbegin()->first + 1;
}

// Returns an id above those of all groups, including groups that only levels refer to.
int LevelsDb::getFreeUniqueGroupID() const {
    const auto known = tables();
    int last = known->groups.empty() ? 0 : known->groups.rbegin()->first;
    for (const std::vector<LevelData>& levels : known->levels)
        for (const LevelData& level : levels) last = std::max(last, level.group_id);
    return last + 1;
}
