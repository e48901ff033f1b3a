#pragma once

#include "SqlConnection.h"
#include "files/Files.h"
#include "level/LevelGroups.h"

#include <ctime>
#include <map>
#include <span>
#include <string>
#include <vector>

// The tables of a level database, each column with what it holds, in the order in which rows are
// read and written. A column that is added here is also made in older databases, when somebody
// opens them.
struct LevelTable {
    struct Column {
        const char *name, *holds;
    };
    const char* name;
    std::span<const Column> columns;
    const char* keys = "";
    bool isCopied = true;  // goes along when levels are copied into another database

    [[nodiscard]] std::string columnNames() const;
};
std::span<const LevelTable> levelTables();
// Makes the tables and columns that a database lacks.
void makeMissingTables(SqlConnection& sql, const std::string& database);

// Rows of a level database. A type is a kind of levels: 0 normal, 1 legendary, 2 to 4 the stages of
// the cavern.

std::string dateText(std::time_t at = std::time(nullptr));  // "2026-12-24 18:00:00", in UTC
std::string changedAt(const Path& file);                    // when it was changed; now, where nobody knows
// A date as people here read it: "24 Dec, 19:00", or in another form of strftime. What is no date
// stays as it is.
std::string localDate(const std::string& date, const char* form = "%-d %b, %H:%M");

// One version of a level. Flags are 0 or 1.
struct ConfigData {
    int id = -1, level_id = -1;
    std::string title;
    std::string filename;  // names its text in the database
    int difficulty = 0;
    int current = 0;    // the level uses it now
    int published = 0;  // players have it
    int qa = 0;         // to be tried; one of a level at most
    int approved = 0;
    int type = 0;
    int abc = 0;       // how many variations it has
    std::string date;  // of the last save, in UTC

    static ConfigData FromReader(const SqlRow& row);  // in the table's order, with or without the date
};

struct LevelData {
    int id = -1;
    std::string name;
    int group_id = 0;
    int order = 0;  // within its group
    int type = 0;

    static LevelData FromReader(const SqlRow& row);  // in the table's order
};

struct GroupData {
    int id = 0;
    std::string name;
    int type = 0;
};

// What is added together: a group with its levels, or one more version of a level.
struct NewLevels {
    std::vector<GroupData> groups = {};
    std::vector<LevelData> levels = {};
    std::vector<ConfigData> configs = {};
    std::map<std::string, std::string> data = {};  // the levels' texts by file name
};
void insertLevels(SqlConnection& sql, const NewLevels& added);
std::vector<LevelData> readLevels(SqlConnection& sql);
std::vector<ConfigData> readConfigurations(SqlConnection& sql, const std::string& condition = "TRUE");

struct GroupInfo {
    int id = 0;
    int levelsCount = 0;
    std::string name = {};
};

// A version of a level with its text, as it is published.
struct LevelInfo {
    int level_id = 0, type = 0;
    std::string name;  // of its file
    int difficulty = 0;
    std::string data;
};
