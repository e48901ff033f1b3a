/*
 * Gives each test a database of its own on one shared server, with two designers who have already
 * loaded it. The server starts when it is first asked for and then serves all later tests. Tests
 * take new levels from newGroup() and compare what is stored through content().
 */
#include "TestDatabase.h"

#include "LocalDatabase.h"
#include "TemporaryFolder.h"
#include "design/Level.h"

const DatabaseServer& DatabaseTest::server() {
    // Statics are destroyed in reverse order, so the folder outlasts the server that works in it.
    static const TemporaryFolder folder;
    static const LocalDatabase database(folder / "database", LocalDatabase::Lasts::forThisRun);
    return database.server();
}

DatabaseTest::DatabaseTest()
    : name([] {
          // Counts through the whole run: levels_test_1, then levels_test_2.
          static int count = 0;
          return fmt::format("levels_test_{}", ++count);
      }()) {
    EXPECT_TRUE(ana.CreateEmptyDb(name));
    for (LevelsDb* designer : {&ana, &ben}) {
        designer->SetDbName(name);
        EXPECT_TRUE(designer->PrefetchData());
    }
}

// Every query is sorted, since SQL promises no order otherwise and equal contents could give
// different texts.
std::string DatabaseTest::content() const {
    std::string all;
    SqlConnection sql(server(), name);
    for (const char* query : {"SELECT * FROM `groups` ORDER BY 1", "SELECT * FROM `levels` ORDER BY 5, 1",
             "SELECT `id`, `name`, `level_id`, `title`, `difficulty`, `current`, `published`, `qa`, "
             "`approved`, `type`, `abc` "
             "FROM `configurations` ORDER BY 1",
             "SELECT * FROM `leveldata` ORDER BY 1",
             "SELECT `id`, LENGTH(`data`) FROM `publishes` ORDER BY 1"})
        for (const SqlRow& row : sql.run(query)) {
            for (std::size_t i = 0; i < row.size(); ++i) all += row.text(i) + "|";
            all += "\n";
        }
    return all;
}

NewLevels newGroup(const LevelsDb& levels, int type, int count) {
    const int group = levels.getFreeUniqueGroupID();
    NewLevels added{.groups = {{group, std::to_string(group + 1), type}}};
    for (int i = 0; i < count; ++i) {
        // Nothing is added to `levels` in this loop, so the free id stays the same and i keeps the
        // new ones apart: 7 gives 7 and 8.
        const int id = levels.getFreeUniqueLevelID(type) + i;
        const std::string file = LevelsDb::GenerateUID() + ".json";
        added.levels.push_back({id, "", group, i, type});
        added.configs.push_back({.id = levels.getFreeUniqueConfigID() + i,
            .level_id = id,
            .filename = file,
            .current = 1,
            .type = type,
            .date = dateText()});
        added.data[file] = Level::New({}).ToJson();
    }
    return added;
}
