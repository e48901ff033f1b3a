/*
 * Keeps the tables of one levels database in memory and in step with the server, while other
 * programs may change the same database. SQL work runs through ask. A row in `docs` holds a mark
 * that change replaces with each write; the monitor thread compares it with m_version and has
 * PrefetchData load everything again when they differ. Readers get a shared snapshot, which is
 * replaced as a whole. Where m_changing and m_mutex are both held, m_changing is taken first, and
 * the count m_changes tells a slow read that its result is out of date.
 */
#include "LevelsDb.h"

#include "base/Log.h"
#include "data/Digest.h"
#include "text/Letters.h"

#include <algorithm>

namespace {

constexpr const char* markQuery = "SELECT `value` FROM `docs` WHERE `key` = 'version'";

}  // namespace

LevelsDb::LevelsDb(DatabaseServer server) : m_server(std::move(server)) {}

// The caller shares ownership of the snapshot, so it stays as it is when a reload or a change puts
// another one into m_tables.
std::shared_ptr<const LevelsDb::Tables> LevelsDb::tables() const {
    const std::scoped_lock lock(m_mutex);
    return m_tables;
}

std::string LevelsDb::GenerateUID() { return Guid::random().text(); }

// ---- Asking and changing ------------------------------------------------------------------------

bool LevelsDb::ask(const std::string& database, const Work& work, std::string* cause) const {
    // Each try has a new connection and runs the work from its start, so work that collects rows
    // has to begin by emptying what an earlier try left. Only a DatabaseError with tryAgain leads
    // to another try, and the fifth failure is final.
    constexpr int mostTries = 5;
    for (int tries = 1;; ++tries) try {
            SqlConnection sql(m_server, database);
            work(sql);
            return true;
        } catch (const DatabaseError& error) {
            if (error.tryAgain() && tries < mostTries) continue;
            logError("{}", error.what());
            m_isFull = error.isFull();
            if (cause) *cause = error.cause();
            return false;
        } catch (const DataError& error) {
            logError("{}", error.what());
            return false;
        }
}

// Doesn't commit; the mark has to become visible together with the work it stands for, so the
// caller commits both.
void LevelsDb::writeMark(SqlConnection& sql, const std::string& mark) {
    sql.run("INSERT INTO `docs` (`key`, `value`) VALUES ('version', ?) ON DUPLICATE KEY UPDATE `value` = "
            "VALUES(`value`)",
        mark);
}

bool LevelsDb::change(const Work& work, const Edit& edit) {
    const std::scoped_lock lock(m_changing);
    // Counted before and after the work: if the count was 4, a read that began before this change
    // holds 4, one that began during it holds 5, and both find 6 and are dropped.
    ++m_changes;
    const std::string mark = GenerateUID();
    std::string before;
    const bool done = ask(DbName(), [&](SqlConnection& sql) {
        // Locking the mark lets one change run at a time. Each change also writes a new mark, so that nobody
        // can miss it.
        const SqlRows marks = sql.run(fmt::format("{} FOR UPDATE", markQuery));
        before = marks.empty() ? "" : marks[0].text(0);
        work(sql);
        writeMark(sql, mark);
        sql.commit();
    });
    // The edit is made on a copy, since readers may still hold the present tables.
    const auto edited = std::make_shared<Tables>(*tables());
    if (done && edit) edit(*edited);
    ++m_changes;
    std::unique_lock state(m_mutex);
    // If the mark found under the lock is the one that belongs to our tables, nobody else has
    // changed anything, and the edited copy is complete. Otherwise it may lack changes by others,
    // and a reload has to follow.
    const bool alone = done && before == m_version && !before.empty();
    if (done) {
        m_version = mark;
        m_tables = edited;
    }
    state.unlock();
    if (!alone) reloadSoon();  // even after an error, since the server may have made the change
    return done;
}

// ---- Databases ----------------------------------------------------------------------------------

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
        // Makes a PrefetchData that is still reading the former database start over. With
        // m_version empty, a change made before the reload can't count as alone.
        ++m_changes;
        m_dbName = lower;
        m_version.clear();
    }
    reloadSoon();
}

// Names are put into SQL text between backticks, where no parameter can stand, so the letters are
// restricted. `levels_2` passes, `Levels2` and `levels-2` don't; callers therefore turn names into
// lower case first.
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

// Adds tables and columns that this database lacks, since it was made by an older program. On a shared server
// the user may not be allowed to do that; then he works with the tables as they are.
void LevelsDb::completeTables() {
    const std::string name = DbName();
    {
        const std::scoped_lock lock(m_mutex);
        // The monitor calls this at every look, so a database that is done is skipped until
        // another one is chosen.
        if (m_complete == name) return;
    }
    const bool complete = ask(name, [&](SqlConnection& sql) { makeMissingTables(sql, name); });
    if (!complete && !ask(name, [](SqlConnection&) {})) return;  // the server doesn't answer at all
    const std::scoped_lock lock(m_mutex);
    m_complete = name;
}

bool LevelsDb::CreateEmptyDb(std::string_view wanted) {
    const std::string name = lowerCase(wanted);
    if (!IsProperDbName(name)) return false;
    bool begun = false;
    const bool made = ask({}, [&](SqlConnection& sql) {
        sql.run(fmt::format("CREATE DATABASE `{}` CHARACTER SET utf8mb4 COLLATE utf8mb4_general_ci", name));
        // If the name is taken, the statement above throws and this stays false, so takeAway is
        // not called for a database that was there before.
        begun = true;
        makeMissingTables(sql, name);
    });
    if (begun && !made) takeAway(name);
    PrefetchDbNames();
    return made;
}

// Deletes a database that couldn't be finished, so that the next try can make it again. If somebody else has
// filled it meanwhile, it stays.
void LevelsDb::takeAway(const std::string& name) {
    ask({}, [&](SqlConnection& sql) {
        for (const SqlRow& table :
            sql.run("SELECT `table_name` FROM `information_schema`.`tables` WHERE `table_schema` = ?", name))
            if (!sql.run(fmt::format("SELECT 1 FROM `{}`.`{}` LIMIT 1 FOR UPDATE", name, table.text(0)))
                     .empty())
                return;
        sql.run(fmt::format("DROP DATABASE `{}`", name));
    });
}

bool LevelsDb::CloneDb(std::string_view from, std::string_view wanted) {
    const std::string source = lowerCase(from), name = lowerCase(wanted);
    // Only the source is checked here, since createFilled checks the new name.
    if (!IsProperDbName(source)) return false;
    return createFilled(name, true, [&](SqlConnection& sql) {
        // Columns are listed by name, so their order may differ between the two databases. When
        // `levels_a` is cloned to `levels_b`, {0} is `levels_b` and {1} is `levels_a`.
        for (const LevelTable& table : levelTables())
            if (table.isCopied)
                sql.run(fmt::format("INSERT INTO `{0}`.`{2}` ({3}) SELECT {3} FROM `{1}`.`{2}`", name, source,
                    table.name, table.columnNames()));
        sql.run(fmt::format("DELETE FROM `{}`.`docs` WHERE `key` = 'sent'", name));
    });
}

bool LevelsDb::DeleteDb(std::string_view wanted) {
    const std::string name = lowerCase(wanted);
    const std::vector<std::string> databases = GetDatabases();
    if (!IsProperDbName(name) || name == ProductionDb || name == DbName() ||
        std::ranges::find(databases, name) == databases.end())
        return false;
    // Going through change writes a new mark into the open database, which makes other monitors
    // reload and so read the list of databases again.
    const bool gone = change([&](SqlConnection& sql) { sql.run(fmt::format("DROP DATABASE `{}`", name)); });
    PrefetchDbNames();
    return gone;
}

// ---- Changes by others --------------------------------------------------------------------------

bool LevelsDb::PrefetchData() {
    completeTables();
    while (true) {
        const int changes = m_changes;
        const auto fresh = std::make_shared<Tables>();
        std::string mark;
        std::vector<std::string> databases;
        const auto read = [&](SqlConnection& sql) {  // in one transaction, so that all tables fit together
            *fresh = {};
            const SqlRows marks = sql.run(markQuery);
            mark = marks.empty() ? "" : marks[0].text(0);
            // A negative type becomes a huge number in the cast, so one comparison drops types on
            // both sides of the range.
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
        // Checked under m_changing, which keeps further changes out until the fresh tables are in
        // place.
        if (changes != m_changes) continue;
        // Tells a look or another load that is under way that what it has read may be older than
        // these tables.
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

LevelsDb::Silence LevelsDb::silence() const {
    const std::scoped_lock lock(m_mutex);
    return m_silence;
}

// Only asks the thread to end and doesn't wait. The request also interrupts the pause between two
// looks, but a query that is running is finished first.
void LevelsDb::StopMonitor() { m_thread.request_stop(); }

void LevelsDb::MonitorJob(const std::stop_token& stop, std::chrono::milliseconds betweenLooks) {
    while (!stop.stop_requested()) {
        lookForChanges();
        std::unique_lock lock(m_mutex);
        // Since m_woken is kept under the lock, a wake-up that came during the look isn't lost:
        // the wait then ends at once.
        m_wake.wait_for(lock, stop, betweenLooks, [this] { return m_woken; });
        m_woken = false;
    }
}

void LevelsDb::reloadSoon() {
    // Set before the wake-up, so that the monitor finds it when it looks.
    m_forceReload = true;
    {
        const std::scoped_lock lock(m_mutex);
        m_woken = true;
    }
    m_wake.notify_all();
}

void LevelsDb::lookForChanges() {
    completeTables();
    const int changes = m_changes;
    SqlRows marks;
    std::string cause;
    // The silence keeps the time of the first failure: if looks fail at 1000 and 1005, it began at
    // 1000. One answer clears it.
    const bool answers = ask(
        DbName(), [&](SqlConnection& sql) { marks = sql.run(markQuery); }, &cause);
    {
        const std::scoped_lock lock(m_mutex);
        if (answers)
            m_silence = {};
        else
            m_silence = {m_silence.since == 0 ? std::time(nullptr) : m_silence.since, cause};
    }
    if (!answers) return;
    if (marks.empty()) {
        change([](SqlConnection&) {});  // gives a new database its first mark
        m_forceReload = true;
    } else {
        const std::scoped_lock changing(m_changing);
        const std::scoped_lock lock(m_mutex);
        // A new mark means that somebody else has changed something, unless we have done so meanwhile.
        if (changes == m_changes && marks[0].text(0) != m_version) m_forceReload = true;
    }
    // The flag is cleared before loading, so a request that arrives meanwhile stays set for the
    // next look. A failed load sets it again.
    if (m_forceReload.exchange(false) && !PrefetchData()) m_forceReload = true;
}
