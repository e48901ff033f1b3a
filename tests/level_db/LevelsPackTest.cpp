// From the database to a game that runs.

#include "LevelsPack.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "TestDatabase.h"
#include "TestUploadServer.h"
#include "game/GameStage.h"
#include "level/LevelManager.h"
#include "packs/Zip.h"
#include "support/TestServer.h"
#include "time/Clock.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class LevelsPackTest : public DatabaseTest, protected PublishingView {
protected:
    LevelsPackTest() {
        std::filesystem::create_directories(server.folder() / "live/levels_2.0");
        EXPECT_TRUE(ana.CreateDbFromPack(readFile(shipped / "levels.zip").value(), 41, production));
        ana.SetDbName(production);
        EXPECT_TRUE(ana.PrefetchData());
    }
    ~LevelsPackTest() override { SqlConnection(DatabaseTest::server()).run("DROP DATABASE " + production); }

    void DisplayProgressBar(const std::string&, const std::string& message, float) override {
        steps.push_back(message);
    }
    void ClearProgressBar() override { steps.emplace_back("over"); }
    void ShowMessagePopup(const std::string& title, const std::string& message) override {
        said.push_back(title + ": " + message);
    }

    // What is said of it.
    std::vector<std::string> publish() {
        Clock clock(Clock::Drive::byHand);
        Routines routines(clock);
        said.clear();
        const RoutineId id = routines.start(
            UploadLatestLevelsIntoServer(ana, server.settings, *this, LevelsEmitOrder(), folder.path()));
        while (routines.running(id)) {
            clock.nextFrame(0.1);
            routines.update();
        }
        return said;
    }
    void change(const char* statement, const std::string& value) {
        SqlConnection sql(DatabaseTest::server(), production);
        sql.run(statement, value);
        sql.commit();
    }

    const Path shipped = programFolder() / "content";
    const std::string production{LevelsDb::ProductionDb};
    const TestUploadServer& server = TestUploadServer::shared();
    TemporaryFolder folder;
    std::vector<std::string> steps, said;
};

TEST_F(LevelsPackTest, ARunningGameFetchesAndPlaysWhatIsPublished) {
    const ConfigData first = ana.GetConfigurationsForLevelFromDatabase(1, 0).configs.at(0);
    Level level = Level::FromJson(ana.LoadLevelJsonDataFromFile(first.filename, 0).text.value());
    level.turnsMax = 77;
    ASSERT_TRUE(ana.UpdateConfigurationApproved(first.id, 0));
    ASSERT_TRUE(ana.SaveLevelDataToFile(level.ToJson(), first.filename, 0));
    ASSERT_TRUE(ana.UpdateConfigurationApproved(first.id, 1));
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_THAT(steps, ElementsAre("Loading levels data", "Compress to zip...", "Upload to cloud...",
                           "Upload to SFTP...", "Upload to server...", "over"));
    EXPECT_EQ(server.at("live/levels_2.0/levels_version.txt"), "42");
    EXPECT_EQ(ana.GetLastPublishData(),
        std::pair(42, readFile(server.folder() / "live/levels_2.0/levels.zip").value()));

    const TestServer web([&](const TestServer::Request& request) {
        const std::string text = server.at("live" + request.path.substr(0, request.path.find('?')));
        return TestServer::Reply{.status = text == "none" ? 404 : 200, .body = text};
    });
    GameStage stage({.servers = {{"content", web.url("")}}});
    stage.driver.waitFor(
        "the new levels", [&] { return readTextFile(stage.engine.writable / "levels_version.txt") == "42"; });
    ASSERT_TRUE(stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
    LevelPlayer player(stage.driver);
    player.waitForBoard();
    EXPECT_EQ(stage.levelManager().board()->turns().GetTurnsLeft(), 77);
    EXPECT_TRUE(player.play(1));
    EXPECT_EQ(stage.levelManager().board()->turns().GetTurnsLeft(), 76);
}

TEST_F(LevelsPackTest, AFirstStartThatWasCutShortIsMadeGood) {
    SqlConnection sql(DatabaseTest::server());
    sql.run("DROP DATABASE " + production);
    sql.run("CREATE DATABASE " + production);
    expectLog("database exists");
    EXPECT_TRUE(ana.CreateDbFromPack(readFile(shipped / "levels.zip").value(), 41, production));
    EXPECT_EQ(ana.GetLastPublishId(), 41);
}

TEST_F(LevelsPackTest, ListsEachLevelInItsPlace) {
    EXPECT_EQ(publishingDate(1615118400), "3_7_2021");
    ASSERT_TRUE(ana.UpdateConfigurationDificulty(2, 2));
    EXPECT_THAT(publish(), IsEmpty());
    const Zip before(shipped / "levels.zip"), now(folder / "published/levels.zip");
    std::map<std::string, int> times;  // the cavern leads to some of its levels on two ways
    for (const LevelGroup& lists : levelGroups) {
        std::string expected;
        for (const std::string& level : splitLines(textOf(*before.read(lists.desc)))) {
            const int again = ++times[level];
            const std::string published =
                fmt::format("{}{}#{}", level, again > 1 ? fmt::format("-{}", again) : "", publishingDate());
            expected += published + "\n";
            EXPECT_EQ(now.read(published + ".json"), before.read(level + ".json")) << level;
        }
        EXPECT_EQ(textOf(*now.read(lists.desc)), expected);
    }
    std::string difficulties(textOf(*before.read(levelGroups[0].diff)));
    difficulties[1] = '2';
    EXPECT_EQ(textOf(*now.read(levelGroups[0].diff)), difficulties);
}

TEST_F(LevelsPackTest, WhatIsHalfDoneReachesNobody) {
    change("UPDATE `configurations` SET `published` = 0 WHERE `type` = ?", "2");
    EXPECT_THAT(
        publish(), ElementsAre("Error: LevelsEventXStage1Descriptor.txt is empty! No levels added to zip!"));
    change("UPDATE `configurations` SET `published` = 1 WHERE `type` = ?", "2");
    const Path there = "live/levels_2.0";
    replaceFile(server.folder() / there / "levels.zip", "old");
    replaceFile(server.folder() / there / "levels_version.txt", "41");
    server.breakAfter(10'000);
    EXPECT_EQ(publish().size(), 1u);
    EXPECT_EQ(server.at(there / "levels.zip"), "old");
    EXPECT_EQ(server.at(there / "levels_version.txt"), "41");
    server.breakAfter(0);
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_EQ(server.at(there / "levels_version.txt"), "43");

    // What games would refuse, or what would shift their lists.
    const std::string file = ana.GetConfiguration(1)->filename;
    change("UPDATE `configurations` SET `level_id` = 2 WHERE `name` = ?", file);
    EXPECT_THAT(publish(), ElementsAre(HasSubstr("Two versions of level 2 are published")));
    change("UPDATE `configurations` SET `level_id` = 1 WHERE `name` = ?", file);
    Level level = Level::FromJson(ana.LoadLevelJsonDataFromFile(file, 0).text.value());
    level.goals->resize(4, Goal{EPieceType::BALL_RED, 1});
    change("UPDATE `configurations` SET `approved` = 0 WHERE `name` = ?", file);
    ASSERT_TRUE(ana.SaveLevelDataToFile(level.ToJson(), file, 0));
    EXPECT_THAT(publish(), ElementsAre(HasSubstr("Level 1 (" + file + ") has more than 3 goals")));
    change("UPDATE `leveldata` SET `data` = 'no level' WHERE `name` = ?", file);
    EXPECT_THAT(publish(), ElementsAre(HasSubstr(file)));
    EXPECT_EQ(server.at(there / "levels_version.txt"), "43");
    ana.SetDbName(name);
    EXPECT_THAT(publish(), ElementsAre("Error: Cannot publish from " + name));
}

}  // namespace
