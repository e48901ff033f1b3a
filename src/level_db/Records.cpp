#include "Records.h"

#include "time/Date.h"

namespace {

constexpr const char* CONFIGURATIONS =
    "`id`, `name`, `level_id`, `title`, `difficulty`, `current`, `published`, `qa`, "
    "`approved`, `type`, `abc`, `date`";
constexpr const char* LEVELS = "`level_id`, `name`, `group_id`, `group_order`, `type`";

}  // namespace

std::string dateText(std::time_t at) {
    std::tm utc{};
    gmtime_r(&at, &utc);
    std::string text(20, '\0');
    text.resize(std::strftime(text.data(), text.size(), "%Y-%m-%d %H:%M:%S", &utc));
    return text;
}

std::string localDate(const std::string& date, const char* form) {
    const auto written = readDate(date);
    if (!written) return date;
    const std::time_t at = std::chrono::system_clock::to_time_t(*written);
    std::tm local{};
    localtime_r(&at, &local);
    std::array<char, 64> text{};
    return {text.data(), std::strftime(text.data(), text.size(), form, &local)};
}

void insertLevels(SqlConnection& sql, const NewLevels& added) {
    std::vector<SqlValues> groups, levels, configs, data;
    for (const GroupData& it : added.groups) groups.push_back({it.id, it.name, it.type});
    for (const LevelData& it : added.levels)
        levels.push_back({it.id, it.name, it.group_id, it.order, it.type});
    for (const ConfigData& it : added.configs)
        configs.push_back({it.id, it.filename, it.level_id, it.title, it.difficulty, it.current, it.published,
            it.qa, it.approved, it.type, it.abc, it.date});
    for (const auto& [name, text] : added.data) data.push_back({name, text});
    sql.insert("`groups` (`group_id`, `group_name`, `group_type`)", groups);
    sql.insert(fmt::format("`levels` ({})", LEVELS), levels);
    sql.insert(fmt::format("`configurations` ({})", CONFIGURATIONS), configs);
    sql.insert("`leveldata` (`name`, `data`)", data);
}

LevelData LevelData::FromReader(const SqlRow& row) {
    return {row.number(0), row.text(1), row.number(2), row.number(3), row.number(4)};
}

ConfigData ConfigData::FromReader(const SqlRow& row) {
    return {.id = row.number(0),
        .level_id = row.number(2),
        .title = row.text(3),
        .filename = row.text(1),
        .difficulty = row.number(4),
        .current = row.number(5),
        .published = row.number(6),
        .qa = row.number(7),
        .approved = row.number(8),
        .type = row.number(9),
        .abc = row.number(10),
        .date = row.size() > 11 ? row.text(11) : ""};
}

std::vector<LevelData> readLevels(SqlConnection& sql) {
    std::vector<LevelData> levels;
    for (const SqlRow& row : sql.run(fmt::format("SELECT {} FROM `levels`", LEVELS)))
        levels.push_back(LevelData::FromReader(row));
    return levels;
}

std::vector<ConfigData> readConfigurations(SqlConnection& sql, const std::string& condition) {
    std::vector<ConfigData> configs;
    for (const SqlRow& row :
        sql.run(fmt::format("SELECT {} FROM `configurations` WHERE {}", CONFIGURATIONS, condition)))
        configs.push_back(ConfigData::FromReader(row));
    return configs;
}
