// The part of LevelsDb that makes databases from files. These are either a small SQLite database with a text
// file for each version beside it, or the zip that players have.

#include "LevelsDb.h"

#include "base/Log.h"
#include "packs/Zip.h"
#include "text/Letters.h"

#include <sqlite3.h>

namespace {

class SqliteFile {
public:
    explicit SqliteFile(const Path& path) : m_file(nullptr, sqlite3_close) {
        sqlite3* file = nullptr;
        const int opened = sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READONLY, nullptr);
        m_file.reset(file);
        check(opened == SQLITE_OK);
    }

    // Returns each row as a list of texts. A missing value throws DataError.
    SqlRows rows(const char* query) {
        sqlite3_stmt* prepared = nullptr;
        check(sqlite3_prepare_v2(m_file.get(), query, -1, &prepared, nullptr) == SQLITE_OK);
        const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
        SqlRows all;
        int step = 0;
        while ((step = sqlite3_step(prepared)) == SQLITE_ROW) {
            std::vector<std::string> columns;
            for (int i = 0; i < sqlite3_column_count(prepared); ++i) {
                const unsigned char* text = sqlite3_column_text(prepared, i);
                if (!text)
                    throw DataError(fmt::format("{} is missing in a row", sqlite3_column_name(prepared, i)));
                columns.emplace_back(reinterpret_cast<const char*>(text), sqlite3_column_bytes(prepared, i));
            }
            all.emplace_back(std::move(columns));
        }
        check(step == SQLITE_DONE);
        return all;
    }

private:
    void check(bool good) const {
        if (!good) throw DataError(sqlite3_errmsg(m_file.get()));
    }
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_file;
};

NewLevels levelsIn(const Path& folder) {
    SqliteFile file(folder / LevelsDb::listOfFiles);
    NewLevels found;
    for (const SqlRow& row :
        file.rows("SELECT id, name, level_id, title, difficulty, current, published, qa, approved, type, "
                  "abc FROM Configurations"))
        found.configs.push_back(ConfigData::FromReader(row));
    for (const SqlRow& row : file.rows("SELECT group_id, group_name, group_type FROM Groups"))
        found.groups.push_back({row.number(0), row.text(1), row.number(2)});
    for (const SqlRow& row : file.rows("SELECT level_id, name, group_id, group_order, type FROM Levels"))
        found.levels.push_back(LevelData::FromReader(row));
    return found;
}

// The levels of a zip, in groups of ten. Their names lose the day on which they were published. A level that
// is listed twice becomes two, so that each can be changed by itself.
NewLevels levelsIn(const Zip& zip) {
    constexpr int groupSize = 10;
    NewLevels found;
    for (int type = 0; const LevelGroup& lists : levelGroups) {
        const std::string difficulties(textOf(zip.read(lists.diff).value_or(Bytes())));
        int number = 0;
        for (const std::string& member : splitLines(textOf(zip.read(lists.desc).value_or(Bytes())))) {
            const std::optional<Bytes> text = zip.read(member + ".json");
            if (!text) throw DataError(fmt::format("{}: {} is listed and missing", lists.desc, member));
            const int order = number++ % groupSize;
            if (order == 0)
                found.groups.push_back({static_cast<int>(found.groups.size()) + 1,
                    fmt::format("{}-{}", number, number + groupSize - 1), type});
            const std::string name = member.substr(0, member.find('#'));
            std::string file = name + ".json";
            for (int again = 2; found.data.contains(file); ++again)
                file = fmt::format("{}-{}.json", name, again);
            found.levels.push_back({number, name, found.groups.back().id, order, type});
            const auto place = static_cast<std::size_t>(number - 1);
            found.configs.push_back({.id = static_cast<int>(found.configs.size()) + 1,
                .level_id = number,
                .title = name,
                .filename = file,
                .difficulty = place < difficulties.size() ? difficulties[place] - '0' : 0,
                .current = 1,
                .published = 1,
                .approved = 1,
                .type = type,
                .date = dateText()});
            found.data[file] = textOf(*text);
        }
        ++type;
    }
    return found;
}

// Reads the text of a level. Returns none, and logs a warning, if the file is missing or empty, or if the
// name leads out of the folder.
std::optional<std::string> levelText(const Path& folder, const std::string& name) {
    const Path path = folder / name;
    const bool inside = !name.empty() && name.find_first_of("/\\") == std::string::npos;
    if (!inside || !std::filesystem::is_regular_file(path)) {
        logWarning("File {} not found", path.string());
        return std::nullopt;
    }
    std::string text = readTextFile(path).value_or("");
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);  // the byte order mark that some programs write
    if (trim(text).empty()) {
        logWarning("File {} is empty", path.string());
        return std::nullopt;
    }
    return text;
}

}  // namespace

bool LevelsDb::CreateDbFromFiles(const Path& folder, std::string_view wanted) {
    NewLevels found;
    try {
        found = levelsIn(folder);
    } catch (const DataError& error) {
        logError("Exception getting data from Sqlite, {}", error.what());
        return false;
    }
    for (ConfigData& config : found.configs) {
        const std::optional<std::string> text = levelText(folder, config.filename);
        config.date = changedAt(folder / config.filename);
        if (text) found.data[config.filename] = *text;
    }
    return createFilled(wanted, false, [&](SqlConnection& sql) { insertLevels(sql, found); });
}

bool LevelsDb::CreateDbFromPack(const Bytes& zip, int version, std::string_view wanted) {
    NewLevels found;
    try {
        found = levelsIn(Zip(zip, "the zip of levels"));
    } catch (const DataError& error) {
        logError("{}", error.what());
        return false;
    }
    return createFilled(wanted, true, [&](SqlConnection& sql) {
        insertLevels(sql, found);
        sql.run("INSERT INTO `publishes` (`id`, `data`) VALUES (?, ?)", version, zip);
    });
}

bool LevelsDb::createFilled(std::string_view wanted, bool mayBeThere, const Work& fill) {
    const bool made = CreateEmptyDb(wanted);
    const std::string name = lowerCase(wanted);
    if (!made && (isFull() || !mayBeThere || !IsProperDbName(name))) return false;
    const bool filled = ask(name, [&](SqlConnection& sql) {
        if (!made) makeMissingTables(sql, name);
        fill(sql);
        writeMark(sql, GenerateUID());  // so that programs that know the empty database read it again
        sql.commit();
    });
    if (filled || !made) return filled;
    takeAway(name);
    PrefetchDbNames();
    return false;
}
