#include "database/FirstLevels.h"

#include "LocalDatabase.h"
#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

TEST(FirstLevels, ComeAsSoonAsTheServerLetsSomebodyIn) {
    using namespace std::chrono_literals;
    const TemporaryFolder folder;
    const LocalDatabase database(folder / "database", LocalDatabase::Lasts::forThisRun);
    DatabaseServer asAna = database.server();
    asAna.user = "ana";
    asAna.password = "ninechars";
    LevelsDb levels(asAna);
    FirstLevels first(levels, false, programFolder() / "content");
    const auto followUntil = [&](const std::function<bool()>& what) {
        for (int i = 0; i < 5000 && !what(); ++i, std::this_thread::sleep_for(2ms)) first.follow();
        return what();
    };
    // The monitor already runs while the levels are being added, and logs an error.
    expectLog("Exception processing query");
    first.bring();
    levels.StartMonitor(5ms);
    EXPECT_TRUE(followUntil([&] { return levels.silence().cause == "Wrong user or password"; }));

    SqlConnection root(database.server());
    root.run("CREATE USER ana@localhost IDENTIFIED BY 'ninechars'");
    root.run("GRANT ALL ON *.* TO ana@localhost");
    EXPECT_TRUE(followUntil([&] { return levels.GetLevel(1, 0).has_value(); }));
}
