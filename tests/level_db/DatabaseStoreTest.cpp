// The editor on a database that somebody else works on, too.

#include "database/DatabaseStore.h"

#include "Cutter.h"
#include "TestDatabase.h"
#include "model/LEMain.h"

namespace {

// Two designers share one database: store works through the Cutter, while bens uses ben, which
// doesn't pass through it and so isn't cut.
class DatabaseStoreTest : public DatabaseTest {
protected:
    DatabaseStoreTest() { designer.SetDbName(name), designer.PrefetchData(); }
    static LEMain::Chosen first(const LevelStore& store) {
        return {store.groups(0).at(0).levels.at(0).versions.at(0), 0, "1"};
    }
    // Must be declared before designer, which connects to its address, and so also outlives it.
    Cutter line{server()};
    LevelsDb designer{line.server()};
    DatabaseStore store{designer}, bens{ben};
};

TEST_F(DatabaseStoreTest, WhatIsDrawnSurvivesALostConnection) {
    ASSERT_TRUE(store.add(0));
    LEMain main(store, {});
    main.LoadLevelFromFile(first(store));
    EXPECT_TRUE(main.editable());
    main.goals.moves = 18;
    main.saveNeeded();
    expectLog("Exception processing query");
    // Connections that begin from here on are cut at their first message. The failed save must
    // keep the step as unsaved, so that the same drawing can be saved once the line is back.
    line.cutAfter(0);
    EXPECT_FALSE(main.saveLevel());
    EXPECT_EQ(main.unsavedSteps(), 1);
    EXPECT_NE(main.trouble(), "");
    line.cutAfter(Cutter::never);
    EXPECT_TRUE(main.saveLevel());

    int heard = 0;
    // The second designer hears of the change only after loading again and running his pump.
    bens.OnDataReloaded.connect([&] { ++heard; });
    ben.PrefetchData();
    ben.pump.run();
    EXPECT_GT(heard, 0);
    LEMain other(bens, {});
    other.LoadLevelFromFile(first(bens));
    EXPECT_EQ(other.goals.moves, 18);
}

TEST_F(DatabaseStoreTest, NewLevelsFillGroupsOfTenAndPublishedOnesAreOnlyLookedAt) {
    // Ten levels fill the group "1-10", and the eleventh opens the next one. It also has version
    // 11, which is published below.
    for (int i = 0; i < 11; ++i) ASSERT_TRUE(store.add(2));
    const auto groups = store.groups(2);
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].name, "1-10");
    EXPECT_EQ(groups[1].levels.at(0).number, 11);
    EXPECT_TRUE(designer.UpdateConfigurationPublished(11, 1));
    EXPECT_TRUE(store.groups(2)[1].levels[0].versions[0].lookOnly);
}

}  // namespace
