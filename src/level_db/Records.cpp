#include "Records.h"

#include "time/Date.h"

#include <array>
#include <set>

namespace {

using Column = LevelTable::Column;

constexpr Column configurationColumns[] = {{"id", "INT(11) NOT NULL AUTO_INCREMENT PRIMARY KEY"},
    {"name", "VARCHAR(50) NULL"}, {"level_id", "INT(11) NULL"}, {"title", "VARCHAR(255) NULL"},
    {"difficulty", "INT(11) NULL"}, {"current", "INT(11) NULL"}, {"published", "INT(11) NULL"},
    {"qa", "INT(11) NULL"}, {"approved", "INT(11) NULL"}, {"type", "INT(11) NOT NULL DEFAULT 0"},
    {"abc", "INT(11) NOT NULL DEFAULT 0"}, {"date", "TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP"}};
constexpr Column groupColumns[] = {{"group_id", "INT(11) NOT NULL PRIMARY KEY"},
    {"group_name", "VARCHAR(255) NULL"}, {"group_type", "INT(11) NOT NULL DEFAULT 0"}};
constexpr Column textColumns[] = {{"name", "VARCHAR(50) NOT NULL PRIMARY KEY"}, {"data", "TEXT NULL"}};
constexpr Column levelColumns[] = {{"level_id", "INT(11) NOT NULL"}, {"name", "VARCHAR(50) NULL"},
    {"group_id", "INT(11) NULL"}, {"group_order", "INT(11) NULL"}, {"type", "INT(11) NOT NULL DEFAULT 0"}};
constexpr Column docColumns[] = {{"key", "VARCHAR(50) NOT NULL PRIMARY KEY"}, {"value", "TEXT NULL"},
    {"time", "TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP ON UPDATE CURRENT_TIMESTAMP"}};
constexpr Column publishColumns[] = {{"id", "INT(11) NOT NULL AUTO_INCREMENT PRIMARY KEY"},
    {"data", "LONGBLOB NULL"}, {"time", "TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP"}};

constexpr LevelTable configurations{"configurations", configurationColumns, ", UNIQUE INDEX `name` (`name`)"},
    groups{"groups", groupColumns}, texts{"leveldata", textColumns},
    levels{"levels", levelColumns, ", PRIMARY KEY (`level_id`, `type`)"}, docs{"docs", docColumns},
    publishes{"publishes", publishColumns, "", false};
constexpr LevelTable all[] = {configurations, groups, texts, levels, docs, publishes};

void insert(SqlConnection& sql, const LevelTable& table, const std::vector<SqlValues>& rows) {
    sql.insert(fmt::format("`{}` ({})", table.name, table.columnNames()), rows);
}
SqlRows select(SqlConnection& sql, const LevelTable& table, const std::string& condition) {
    return sql.run(fmt::format("SELECT {} FROM `{}` WHERE {}", table.columnNames(), table.name, condition));
}

}  // namespace

std::span<const LevelTable> levelTables() { return all; }

std::string LevelTable::columnNames() const {
    std::string names;
    for (const Column& column : columns)
        names += fmt::format("{}`{}`", names.empty() ? "" : ", ", column.name);
    return names;
}

void makeMissingTables(SqlConnection& sql, const std::string& database) {
    std::set<std::string> there;
    for (const SqlRow& row : sql.run("SELECT `table_name`, `column_name` FROM `information_schema`.`columns` "
                                     "WHERE `table_schema` = ?",
             database))
        there.insert({row.text(0), row.text(0) + "." + row.text(1)});
    for (const LevelTable& table : all) {
        std::string columns;
        for (const auto& [name, holds] : table.columns) {
            if (!there.contains(table.name))
                columns += fmt::format("{}`{}` {}", columns.empty() ? "" : ", ", name, holds);
            else if (!there.contains(fmt::format("{}.{}", table.name, name)))
                sql.run(fmt::format(
                    "ALTER TABLE `{}`.`{}` ADD COLUMN `{}` {}", database, table.name, name, holds));
        }
        if (!columns.empty())
            sql.run(fmt::format("CREATE TABLE IF NOT EXISTS `{}`.`{}` ({}{}) ENGINE = InnoDB", database,
                table.name, columns, table.keys));
    }
}

std::string dateText(std::time_t at) {
    std::tm utc{};
    gmtime_r(&at, &utc);
    std::string text(20, '\0');
    text.resize(std::strftime(text.data(), text.size(), "%Y-%m-%d %H:%M:%S", &utc));
    return text;
}

std::string changedAt(const Path& file) {
    std::error_code missing;
    const auto time = std::filesystem::last_write_time(file, missing);
    if (missing) return dateText();
    const auto since = std::chrono::file_clock::to_sys(time).time_since_epoch();
    return dateText(std::chrono::duration_cast<std::chrono::seconds>(since).count());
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
    std::vector<SqlValues> newGroups, newLevels, configs, data;
    for (const GroupData& it : added.groups) newGroups.push_back({it.id, it.name, it.type});
    for (const LevelData& it : added.levels)
        newLevels.push_back({it.id, it.name, it.group_id, it.order, it.type});
    for (const ConfigData& it : added.configs)
        configs.push_back({it.id, it.filename, it.level_id, it.title, it.difficulty, it.current, it.published,
            it.qa, it.approved, it.type, it.abc, it.date});
    for (const auto& [name, text] : added.data) data.push_back({name, text});
    insert(sql, groups, newGroups);
    insert(sql, levels, newLevels);
    insert(sql, configurations, configs);
    insert(sql, texts, data);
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
    std::vector<LevelData> found;
    for (const SqlRow& row : select(sql, levels, "TRUE")) found.push_back(LevelData::FromReader(row));
    return found;
}

std::vector<ConfigData> readConfigurations(SqlConnection& sql, const std::string& condition) {
    std::vector<ConfigData> configs;
    for (const SqlRow& row : select(sql, configurations, condition))
        configs.push_back(ConfigData::FromReader(row));
    return configs;
}
