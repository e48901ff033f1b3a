#include "LevelsDb.h"

#include "base/Log.h"
#include "data/Digest.h"
#include "text/Letters.h"

#include <algorithm>

namespace {

constexpr const char* markQuery = "SELECT `value` FROM `docs` WHERE `key` = 'version'";

// The tables of an empty database. Texts take any character there is.
constexpr const char* schema[] = {
    "`configurations` (`id` INT(11) NOT NULL AUTO_INCREMENT PRIMARY KEY, `name` VARCHAR(50) NULL, "
    "`level_id` INT(11) NULL, `title` VARCHAR(255) NULL, `difficulty` INT(11) NULL, `current` INT(11) NULL, "
    "`published` INT(11) NULL, `qa` INT(11) NULL, `approved` INT(11) NULL, `type` INT(11) NOT NULL DEFAULT "
    "0, "
    "`abc` INT(11) NOT NULL DEFAULT 0, `date` TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP, UNIQUE INDEX `name` "
    "(`name`))",
    "`groups` (`group_id` INT(11) NOT NULL PRIMARY KEY, `group_name` VARCHAR(255) NULL, "
    "`group_type` INT(11) NOT NULL DEFAULT 0)",
    "`leveldata` (`name` VARCHAR(50) NOT NULL PRIMARY KEY, `data` TEXT NULL)",
    "`levels` (`level_id` INT(11) NOT NULL, `name` VARCHAR(50) NULL, `group_id` INT(11) NULL, "
    "`group_order` INT(11) NULL, `type` INT(11) NOT NULL DEFAULT 0, PRIMARY KEY (`level_id`, `type`))",
    "`docs` (`key` VARCHAR(50) NOT NULL PRIMARY KEY, `value` TEXT NULL, "
    "`time` TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP ON UPDATE CURRENT_TIMESTAMP)",
    "`publishes` (`id` INT(11) NOT NULL AUTO_INCREMENT PRIMARY KEY, `data` LONGBLOB NULL, "
    "`time` TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP)",
};

}  // namespace

LevelsDb::LevelsDb(DatabaseServer server) : m_server(std::move(server)) {}

std::shared_ptr<const LevelsDb::Tables> LevelsDb::tables() const {
    const std::scoped_lock lock(m_mutex);
    return m_tables;
}

std::string LevelsDb::GenerateUID() { return Guid::random().text(); }

// ---- Asking and changing ---------------------------------------------------------------------------------------------

bool LevelsDb::ask(const std::string& database, const Work& work) const {
    constexpr int mostTries = 5;
    for (int tries = 1;; ++tries) try {
            SqlConnection sql(m_server, database);
            work(sql);
            return true;
        } catch (const DatabaseError& error) {
            if (error.tryAgain() && tries < mostTries) continue;
            logError("{}", error.what());
            return false;
        } catch (const DataError& error) {
            logError("{}", error.what());
            return false;
        }
}

bool LevelsDb::change(const Work& work, const Edit& edit) {
    const std::scoped_lock lock(m_changing);
    ++m_changes;
    const std::string mark = GenerateUID();
    std::string before;
    const bool done = ask(DbName(), [&](SqlConnection& sql) {
        // Whoever has the mark in hand is alone. So nobody can miss a change: it comes with its mark.
        const SqlRows marks = sql.run(std::string(markQuery) + " FOR UPDATE");
        before = marks.empty() ? "" : marks[0].text(0);
        work(sql);
        sql.run("INSERT INTO `docs` (`key`, `value`) VALUES ('version', ?) ON DUPLICATE KEY UPDATE `value` = "
                "VALUES(`value`)",
            mark);
        sql.commit();
    });
    const auto edited = std::make_shared<Tables>(*tables());
    if (done && edit) edit(*edited);
    ++m_changes;
    std::unique_lock state(m_mutex);
    const bool alone = done && before == m_version && !before.empty();
    if (done) m_version = mark, m_tables = edited;
    state.unlock();
    if (!alone) reloadSoon();  // what was lost on the way may have been done nevertheless
    return done;
}

// ---- Databases -------------------------------------------------------------------------------------------------------

std::string LevelsDb::DbName() const {
    const std::scoped_lock lock(m_mutex);
    return m_dbName;
}

void LevelsDb::SetDbName(std::string_view name) {
    const std::string lower = lowerCase(name);
    if (lower == DbName()) return;
    {
        const std::scoped_lock changing(m_changing);
        const std::scoped_lock lock(m_mutex);
        ++m_changes;
        m_dbName = lower;
        m_version.clear();
    }
    reloadSoon();
}

bool LevelsDb::IsProperDbName(std::string_view name) {
    return name.starts_with("levels") && std::ranges::all_of(name, [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') || letter == '_';
    });
}

std::vector<std::string> LevelsDb::GetDatabases() const {
    const std::scoped_lock lock(m_mutex);
    return m_databases;
}

bool LevelsDb::PrefetchDbNames() {
    std::vector<std::string> names;
    const auto read = [&](SqlConnection& sql) {
        for (const SqlRow& row : sql.run("SHOW DATABASES LIKE 'levels%'")) names.push_back(row.text(0));
    };
    if (!ask({}, read)) return false;
    const std::scoped_lock lock(m_mutex);
    m_databases = std::move(names);
    return true;
}

// Those that are there stay: whoever made them may have come to a sudden end before the last one.
void LevelsDb::makeTables(SqlConnection& sql, const std::string& name) {
    for (const char* table : schema)
        sql.run(fmt::format("CREATE TABLE IF NOT EXISTS `{}`.{} ENGINE = InnoDB", name, table));
}

bool LevelsDb::CreateEmptyDb(std::string_view wanted) {
    const std::string name = lowerCase(wanted);
    if (!IsProperDbName(name)) return false;
    const bool made = ask({}, [&](SqlConnection& sql) {
        sql.run(fmt::format("CREATE DATABASE `{}` CHARACTER SET utf8mb4 COLLATE utf8mb4_general_ci", name));
        makeTables(sql, name);
    });
    PrefetchDbNames();
    return made;
}

bool LevelsDb::CloneDb(std::string_view from, std::string_view wanted) {
    const std::string source = lowerCase(from), name = lowerCase(wanted);
    if (!IsProperDbName(source) || !IsProperDbName(name)) return false;
    CreateEmptyDb(name);  // one that is there and empty does as well
    return ask({}, [&](SqlConnection& sql) {
        for (const char* table : {"configurations", "docs", "groups", "leveldata", "levels"})
            sql.run(fmt::format("INSERT INTO `{0}`.`{2}` SELECT * FROM `{1}`.`{2}`", name, source, table));
        sql.commit();
    });
}

bool LevelsDb::DeleteDb(std::string_view wanted) {
    const std::string name = lowerCase(wanted);
    const std::vector<std::string> databases = GetDatabases();
    if (!IsProperDbName(name) || name == ProductionDb || name == DbName() ||
        std::ranges::find(databases, name) == databases.end())
        return false;
    const bool gone = change([&](SqlConnection& sql) { sql.run(fmt::format("DROP DATABASE `{}`", name)); });
    PrefetchDbNames();
    return gone;
}

// ---- Changes by others -------------------------------------------------------------------------------------------------

bool LevelsDb::PrefetchData() {
    while (true) {
        const int changes = m_changes;
        const auto fresh = std::make_shared<Tables>();
        std::string mark;
        std::vector<std::string> databases;
        const auto read = [&](SqlConnection& sql) {  // all of it as it was at one moment
            *fresh = {};
            const SqlRows marks = sql.run(markQuery);
            mark = marks.empty() ? "" : marks[0].text(0);
            for (LevelData& level : readLevels(sql))
                if (const auto type = static_cast<std::size_t>(level.type); type < fresh->levels.size())
                    fresh->levels[type].push_back(std::move(level));
            for (ConfigData& config : readConfigurations(sql)) fresh->configs[config.id] = std::move(config);
            for (const SqlRow& group : sql.run("SELECT `group_id`, `group_name` FROM `groups`"))
                fresh->groups[group.number(0)] = group.text(1);
            databases.clear();
            for (const SqlRow& row : sql.run("SHOW DATABASES LIKE 'levels%'"))
                databases.push_back(row.text(0));
        };
        if (!ask(DbName(), read)) return false;
        const std::scoped_lock changing(m_changing);
        if (changes != m_changes) continue;
        ++m_changes;
        const std::scoped_lock lock(m_mutex);
        m_tables = fresh;
        m_version = mark;
        m_databases = std::move(databases);
        break;
    }
    pump.Add([this] { OnDataReloaded(); });
    return true;
}

void LevelsDb::StartMonitor(std::chrono::milliseconds betweenLooks) {
    m_thread = std::jthread([=, this](const std::stop_token& stop) { MonitorJob(stop, betweenLooks); });
}

void LevelsDb::StopMonitor() { m_thread.request_stop(); }

void LevelsDb::MonitorJob(const std::stop_token& stop, std::chrono::milliseconds betweenLooks) {
    while (!stop.stop_requested()) {
        lookForChanges();
        std::unique_lock lock(m_mutex);
        m_wake.wait_for(lock, stop, betweenLooks, [this] { return m_woken; });
        m_woken = false;
    }
}

void LevelsDb::reloadSoon() {
    m_forceReload = true;
    {
        const std::scoped_lock lock(m_mutex);
        m_woken = true;
    }
    m_wake.notify_all();
}

void LevelsDb::lookForChanges() {
    const int changes = m_changes;
    SqlRows marks;
    if (!ask(DbName(), [&](SqlConnection& sql) { marks = sql.run(markQuery); })) {
        if (m_silentSince == 0) m_silentSince = std::time(nullptr);
        return;
    }
    m_silentSince = 0;
    if (marks.empty()) {
        change([](SqlConnection&) {});  // gives a new database its first mark
        m_forceReload = true;
    } else {
        const std::scoped_lock changing(m_changing);
        const std::scoped_lock lock(m_mutex);
        // Else the mark may be one that was made here meanwhile.
        if (changes == m_changes && marks[0].text(0) != m_version) m_forceReload = true;
    }
    if (m_forceReload.exchange(false) && !PrefetchData()) m_forceReload = true;
}
