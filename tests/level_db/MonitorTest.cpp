// Designers see the changes of others without asking for them.

#include "Cutter.h"
#include "TestDatabase.h"

namespace {

using namespace std::chrono_literals;

// Both helpers work on the test's own thread; what a monitor has found is taken in by running the
// designer's pump.
class MonitorTest : public DatabaseTest {
protected:
    // Asks what() after each run of the pump, up to 5000 times with 2 ms between, so it gives up
    // after 10 seconds at the earliest.
    bool comes(LevelsDb& designer, const std::function<bool()>& what) {
        for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(2ms)) {
            designer.pump.run();
            if (what()) return true;
        }
        return false;
    }
    void addGroup(LevelsDb& designer) {
        NewLevels group = newGroup(designer);
        EXPECT_TRUE(designer.AddGroupsLevelsConfigs(group));
    }
};

TEST_F(MonitorTest, OthersSeeAChangeAndWhoMadeItIsNotDisturbed) {
    int anas = 0, bens = 0;
    // What is still queued from the fixture's setup is done before the counters are connected, so
    // it isn't counted.
    ana.pump.run();
    ben.pump.run();
    ana.OnDataReloaded.connect([&] { ++anas; });
    ben.OnDataReloaded.connect([&] { ++bens; });
    ana.StartMonitor(5ms);
    ben.StartMonitor(5ms);
    EXPECT_TRUE(comes(ana, [&] { return anas > 0; }));  // a new database gets its first mark
    EXPECT_TRUE(comes(ben, [&] { return bens > 0; }));
    // Late reloads must arrive before the count is taken, or one of them would look like an answer
    // to ana's own change.
    std::this_thread::sleep_for(50ms);
    ana.pump.run();
    ben.pump.run();
    const int before = anas;
    addGroup(ana);
    EXPECT_TRUE(comes(ben, [&] { return ben.GetGroupsCountOfType(0) == 1; }));
    // Ben has seen the change by now, so ana's monitor, which has the same interval, has had about
    // as long to notice it.
    ana.pump.run();
    EXPECT_EQ(anas, before);

    ben.StopMonitor();
    ben.StartMonitor(5ms);  // works even if the earlier monitor hasn't ended yet
    addGroup(ana);
    EXPECT_TRUE(comes(ben, [&] { return ben.GetGroupsCountOfType(0) == 2; }));
    expectLog("Unknown database");  // the monitor may log this at once
    ben.SetDbName("Levels_Of_Nobody");
    std::this_thread::sleep_for(20ms);
    EXPECT_EQ(ben.GetGroupsCountOfType(0), 2);  // the old levels stay until another database has answered
    ben.SetDbName(name);
    bens = 0;
    EXPECT_TRUE(comes(ben, [&] { return bens > 0; }));
}

TEST_F(MonitorTest, GoesOnWhenTheServerIsBack) {
    // Only this designer goes through the line. Ana keeps her direct connection, so her second
    // group reaches the server while the line is cut.
    Cutter line(server());
    LevelsDb designer(line.server());
    designer.SetDbName(name);
    designer.StartMonitor(5ms);
    addGroup(ana);
    EXPECT_TRUE(comes(designer, [&] { return designer.GetGroupsCountOfType(0) == 1; }));
    expectLog("Exception processing query 'connect'");
    line.cutAfter(0);
    addGroup(ana);
    std::this_thread::sleep_for(30ms);
    EXPECT_EQ(designer.GetGroupsCountOfType(0), 1);
    line.cutAfter(Cutter::never);
    EXPECT_TRUE(comes(designer, [&] { return designer.GetGroupsCountOfType(0) == 2; }));
}

TEST_F(MonitorTest, WhoSavesFindsAVersionThatWasBroughtBackOnTheServer) {
    NewLevels group = newGroup(ana);
    ASSERT_TRUE(ana.AddGroupsLevelsConfigs(group));
    const std::string file = group.configs[0].filename;
    ana.StartMonitor(5ms);
    std::this_thread::sleep_for(50ms);
    SqlConnection sql(server(), name);
    // Each rename is committed at once, as other connections don't see it before.
    const auto rename = [&](const std::string& from, const std::string& to) {
        sql.run("UPDATE `configurations` SET `name` = ? WHERE `name` = ?", to, from);
        sql.commit();
    };
    rename(file, "away");
    EXPECT_FALSE(ana.SaveLevelDataToFile("{}", file, 0));
    // Gives the monitor time to take in that the file is gone, so that the second save has to find
    // the row on the server and not in what ana has loaded.
    std::this_thread::sleep_for(50ms);
    rename("away", file);
    EXPECT_TRUE(ana.SaveLevelDataToFile("{}", file, 0));
    EXPECT_TRUE(comes(ana, [&] { return ana.GetConfigByFileName(file).has_value(); }));
}

TEST_F(MonitorTest, KnowsWhyTheServerSaysNothing) {
    // The account exists, so the server does answer, and the cause must be the password and not a
    // missing server.
    SqlConnection(server()).run("CREATE USER `eve` IDENTIFIED BY 'right'");
    DatabaseServer asEve = server();
    asEve.user = "eve";
    asEve.password = "wrong";
    LevelsDb eve(asEve);
    expectLog("Exception processing query 'connect'");
    eve.StartMonitor(5ms);
    EXPECT_TRUE(comes(eve, [&] { return eve.silence().since > 0; }));
    EXPECT_EQ(eve.silence().cause, "Wrong user or password");
}

TEST_F(MonitorTest, NothingIsLostWhenAllChangeAtOnce) {
    constexpr int each = 20;
    const auto work = [&](LevelsDb& designer) {
        designer.StartMonitor(1ms);
        for (int i = 0; i < each; ++i) {
            addGroup(designer);
            designer.pump.run();
        }
    };
    // Each designer is used by one thread at a time: ben belongs to the other thread until the
    // join, and only then is he asked here.
    std::thread other([&] { work(ben); });
    work(ana);
    other.join();
    for (LevelsDb* designer : {&ana, &ben})
        EXPECT_TRUE(comes(*designer, [&] { return designer->GetGroupsCountOfType(0) == 2 * each; }));
}

}  // namespace
