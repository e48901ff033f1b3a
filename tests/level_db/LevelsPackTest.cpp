// Levels on their way from the database to a running game.

#include "LevelsPack.h"
#include "../publishing/TestUploadServer.h"
#include "GameStage.h"
#include "LevelPlayer.h"
#include "LoopbackServer.h"
#include "OwnFolders.h"
#include "ServersTurn.h"
#include "TestDatabase.h"
#include "level/LevelManager.h"
#include "packs/Zip.h"
#include "time/Clock.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Publishes to a test server from a production database that is made anew for each test out of the
// shipped pack. The fixture is also the view that the publishing routine reports to, so its
// progress ends up in steps and its messages in said. The database starts with number 41, which is
// why a first publishing usually gives 42.
class LevelsPackTest : public DatabaseTest, protected PublishingView {
protected:
    LevelsPackTest() {
        std::filesystem::create_directories(server.folder() / "live/levels_2.0");
        EXPECT_TRUE(ana.CreateDbFromPack(readFile(shipped / "levels.zip").value(), 41, production));
        ana.SetDbName(production);
        EXPECT_TRUE(ana.PrefetchData());
    }
    // The name is the same for each test, so the database must be gone before the next one creates
    // it.
    ~LevelsPackTest() override { SqlConnection(DatabaseTest::server()).run("DROP DATABASE " + production); }

    void DisplayProgressBar(const std::string&, const std::string& message, float) override {
        steps.push_back(message);
    }
    void ClearProgressBar() override { steps.emplace_back("over"); }
    void ShowMessagePopup(const std::string& title, const std::string& message) override {
        said.push_back(title + ": " + message);
    }

    // Only notes the question. A yes is given by publishing once more with this checksum as
    // mayReplace, so it holds for just the pack that was asked about.
    void AskToReplace(std::uint32_t pack) override {
        said.emplace_back("May it be replaced?");
        asked = pack;
    }

    // Publishes, and returns the messages that were shown.
    std::vector<std::string> publish(std::uint32_t mayReplace = 0) {
        // An empty result means that publishing had nothing to complain about. The steps are kept,
        // and go on growing over several calls.
        said.clear();
        Publisher alone(*this, ana, folder.path(), mayReplace);
        while (alone.goesOn()) alone.step();
        return said;
    }
    // Somebody who publishes at a desk of his own.
    class Publisher {
    public:
        Publisher(LevelsPackTest& test, LevelsDb& levels, const Path& root, std::uint32_t mayReplace = 0)
            : m_id(m_routines.start(UploadLatestLevelsIntoServer(levels, test.server.settings, test,
                  LevelsEmitOrder(), test.shippedNumber, root, mayReplace))) {}
        [[nodiscard]] bool goesOn() const { return m_routines.running(m_id); }
        // Time moves by a tenth of a second per call and only here, so a test can let two people
        // take turns step by step.
        void step() {
            m_clock.nextFrame(0.1);
            m_routines.update();
        }

    private:
        // The order of these three matters: the routines need the clock, and the initialiser of
        // m_id already starts a routine in them.
        Clock m_clock{Clock::Drive::byHand};
        Routines m_routines{m_clock};
        RoutineId m_id;
    };
    // Looks at the newest step, whoever it came from, and does nothing if that is the message
    // already. The person must be sure to reach it, as nothing else ends the loop.
    void stepUntil(Publisher& person, const std::string& message) {
        while (steps.empty() || steps.back() != message) person.step();
    }
    [[nodiscard]] std::string thereIs(const char* file) const {
        return server.at(Path("live/levels_2.0") / file);
    }
    // Goes past the designers, who don't see the change until they load again. The value takes the
    // place of the question mark in the statement.
    void change(const char* statement, const std::string& value) {
        SqlConnection sql(DatabaseTest::server(), production);
        sql.run(statement, value);
        // Without this the change would be lost with the connection.
        sql.commit();
    }

    const Path shipped = programFolder() / "content";
    // Handed over when a Publisher is made, so a test has to set it before.
    int shippedNumber = 2;
    const std::string production{LevelsDb::ProductionDb};
    // Hides the function of the same name in the base class, which is why that one is called as
    // DatabaseTest::server().
    const TestUploadServer& server = TestUploadServer::shared();
    TemporaryFolder folder;
    std::vector<std::string> steps, said;
    std::uint32_t asked = 0;
};

TEST_F(LevelsPackTest, ARunningGameFetchesAndPlaysWhatIsPublished) {
    const ConfigData first = ana.GetConfigurationsForLevelFromDatabase(1, 0).configs.at(0);
    Level level = Level::FromJson(ana.LoadLevelJsonDataFromFile(first.filename, 0).text.value());
    // A mark to know the level by: the game must show 77 turns at first, and 76 after one move.
    level.turnsMax = 77;
    ASSERT_TRUE(ana.UpdateConfigurationApproved(first.id, 0));
    ASSERT_TRUE(ana.SaveLevelDataToFile(level.ToJson(), first.filename, 0));
    ASSERT_TRUE(ana.UpdateConfigurationApproved(first.id, 1));
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_THAT(steps, ElementsAre("Loading levels data", "Compress to zip...", "Upload to cloud...",
                           "Upload to SFTP...", "Upload to server...", "over"));
    EXPECT_EQ(server.at("live/levels_2.0/levels_version.txt"), "42");
    // The database keeps the very bytes that players get, together with their number.
    EXPECT_EQ(ana.GetLastPublishData(),
        std::pair(42, readFile(server.folder() / "live/levels_2.0/levels.zip").value()));

    const LoopbackServer web([&](const LoopbackServer::Request& request) {
        // The part after a question mark is dropped, so "/levels_2.0/levels.zip?1" is looked up as
        // "live/levels_2.0/levels.zip". The text "none" stands for a file that isn't there.
        const std::string text = server.at("live" + request.path.substr(0, request.path.find('?')));
        return LoopbackServer::Reply{.status = text == "none" ? 404 : 200, .body = text};
    });
    GameStage stage({.servers = {{"content", web.url("")}}});
    // The game fetches in the background. Without waiting, the level might still be the shipped
    // one.
    stage.driver.waitFor(
        "the new levels", [&] { return readTextFile(stage.engine.writable / "levels_version.txt") == "42"; });
    ASSERT_TRUE(stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular));
    LevelPlayer player(stage.driver);
    player.waitForBoard();
    EXPECT_EQ(stage.levelManager().board()->turns().GetTurnsLeft(), 77);
    EXPECT_TRUE(player.play(1));
    EXPECT_EQ(stage.levelManager().board()->turns().GetTurnsLeft(), 76);
}

// The version number of published levels must also be above those of levels that came with a program or a
// content build.
TEST_F(LevelsPackTest, TheNumberIsAboveAllThatPlayersKnow) {
    // The highest known number counts, plus one: 50 from the program is above 41 in the database
    // and gives 51. Later 60 on the server is above that and gives 61. The line break after the 60
    // must do no harm.
    shippedNumber = 50;
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_EQ(thereIs("levels_version.txt"), "51");
    replaceFile(server.folder() / "live/levels_2.0/levels_version.txt", "60\n");
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_EQ(thereIs("levels_version.txt"), "61");
    EXPECT_EQ(ana.GetLastPublishId(), 61);
}

// ./publish brings levels, too.
TEST_F(LevelsPackTest, WhatSomebodyElseHasBroughtIsReplacedOnlyAfterAYes) {
    const Path there = server.folder() / "live/levels_2.0";
    // Puts the shipped pack on the server as number 60, with its list of levels changed, and
    // returns the zip as it lies there.
    const auto bring = [&](const std::function<void(std::string & list)>& change) {
        std::map<std::string, Bytes> members;
        const Zip zip(shipped / "levels.zip");
        for (const std::string& each : zip.names()) members[each] = zip.read(each).value();
        std::string list(textOf(members["LevelsDescriptor.txt"]));
        change(list);
        members["LevelsDescriptor.txt"] = Bytes(list.begin(), list.end());
        replaceFile(there / "levels.zip", zipOf(members));
        replaceFile(there / "levels_version.txt", "60");
        return server.at("live/levels_2.0/levels.zip");
    };
    // One name is exchanged, so the count of levels stays the same and only the question is asked.
    const std::string changed = bring([](std::string& list) { list.replace(0, list.find('\n'), "another"); });
    EXPECT_THAT(publish(), ElementsAre("May it be replaced?"));
    EXPECT_EQ(thereIs("levels.zip"), changed);
    EXPECT_THAT(publish(asked), IsEmpty());
    EXPECT_EQ(thereIs("levels_version.txt"), "61");
    EXPECT_THAT(publish(), IsEmpty()) << "now they are this database's own";

    // Now the server has a level more than the database. Even a yes for exactly this pack doesn't
    // let it be replaced, since players would lose a level.
    const std::string more = bring([](std::string& list) { list += "one more\n"; });
    EXPECT_THAT(
        publish(crc32(bytesOf(more))), ElementsAre(HasSubstr("Players have 281 levels, and here are 280")));
    EXPECT_EQ(thereIs("levels.zip"), more);
}

TEST_F(LevelsPackTest, AFirstStartThatWasCutShortIsMadeGood) {
    SqlConnection sql(DatabaseTest::server());
    sql.run("DROP DATABASE " + production);
    // An empty database is what remains if the first start ends right after creating it. The next
    // start must fill it, although creating it fails.
    sql.run("CREATE DATABASE " + production);
    expectLog("database exists");
    EXPECT_TRUE(ana.CreateDbFromPack(readFile(shipped / "levels.zip").value(), 41, production));
    EXPECT_EQ(ana.GetLastPublishId(), 41);
}

TEST_F(LevelsPackTest, ListsEachLevelInItsPlace) {
    // Noon UTC on 7 March 2021: the month comes first, and no zeros are put in front.
    EXPECT_EQ(publishingDate(1615118400), "3_7_2021");
    ASSERT_TRUE(ana.UpdateConfigurationDificulty(2, 2));
    EXPECT_THAT(publish(), IsEmpty());
    const Zip before(shipped / "levels.zip"), now(folder / "published/levels.zip");
    // Counts on through all the lists instead of starting again with each.
    std::map<std::string, int> times;  // how often each level was listed: the cavern lists some twice
    for (const LevelGroup& lists : levelGroups) {
        std::string expected;
        for (const std::string& level : splitLines(textOf(*before.read(lists.desc)))) {
            const int again = ++times[level];
            // The first listing of a level "x" becomes "x#" and the date, the second "x-2#" and
            // the date. Each name has its own file in the pack, with the same content as before.
            const std::string published =
                fmt::format("{}{}#{}", level, again > 1 ? fmt::format("-{}", again) : "", publishingDate());
            expected += published + "\n";
            EXPECT_EQ(now.read(published + ".json"), before.read(level + ".json")) << level;
        }
        EXPECT_EQ(textOf(*now.read(lists.desc)), expected);
    }
    std::string difficulties(textOf(*before.read(levelGroups[0].diff)));
    // One character per level, in the order of the list, so the second one belongs to level 2,
    // whose version was changed above.
    difficulties[1] = '2';
    EXPECT_EQ(textOf(*now.read(levelGroups[0].diff)), difficulties);
}

TEST_F(LevelsPackTest, WhatIsHalfDoneReachesNobody) {
    // Without a published version, the list of this type would be empty.
    change("UPDATE `configurations` SET `published` = 0 WHERE `type` = ?", "2");
    EXPECT_THAT(
        publish(), ElementsAre("Error: LevelsEventXStage1Descriptor.txt is empty! No levels added to zip!"));
    change("UPDATE `configurations` SET `published` = 1 WHERE `type` = ?", "2");
    const Path there = "live/levels_2.0";
    replaceFile(server.folder() / there / "levels.zip", "old");
    replaceFile(server.folder() / there / "levels_version.txt", "41");
    server.breakAfter(10'000);
    // The pack on the server isn't from this database, so the yes is given beforehand. Otherwise
    // the question would come instead of the upload that is to fail.
    const std::uint32_t old = crc32(bytesOf("old"));
    EXPECT_THAT(publish(old), ElementsAre(HasSubstr("Players keep the levels they have")));
    EXPECT_EQ(server.at(there / "levels.zip"), "old");
    EXPECT_EQ(server.at(there / "levels_version.txt"), "41");
    server.breakAfter(0);
    EXPECT_THAT(publish(old), IsEmpty());
    // The number 42 was used up by the attempt that broke off, though no player has seen it.
    EXPECT_EQ(server.at(there / "levels_version.txt"), "43");

    // Levels with these faults aren't published. Games would refuse the pack, or get wrong numbers for
    // its levels.
    const std::string file = ana.GetConfiguration(1)->filename;
    // Version 1 moves to level 2, which then has two. It is moved back below, so that the next
    // faults are met alone.
    change("UPDATE `configurations` SET `level_id` = 2 WHERE `name` = ?", file);
    EXPECT_THAT(publish(), ElementsAre(HasSubstr("Level 2 (Normal) has two published versions")));
    change("UPDATE `configurations` SET `level_id` = 1 WHERE `name` = ?", file);
    // Lets the loop below save over this version.
    change("UPDATE `configurations` SET `approved` = 0 WHERE `name` = ?", file);
    const Level sound = Level::FromJson(ana.LoadLevelJsonDataFromFile(file, 0).text.value());
    const std::pair<const char*, std::function<void(Level&)>> faults[] = {
        {"it has 4 goals, and players see 3",
            [](Level& level) {
                level.goals->resize(4, Goal{EPieceType::BALL_RED, 1});
            }},
        {"no colours come to its board", [](Level& level) { level.emitChance->clear(); }},
        {"no red tiles to collect in its second set", [](Level& level) {
             // Red is the goal, and the usual chances in the first and third sets can bring it.
             // Only the second set leaves it out, which must be enough to refuse the level.
             level.goals = {{EPieceType::BALL_RED, 1}};
             level.emitChance = level.emit3Chance = Level::New({}).emitChance;
             level.emit2Chance = {0, 0, 1, 1, 1};
         }}};
    for (const auto& [fault, make] : faults) {
        // Starts from the sound level each time, so that one fault is there at once.
        Level level = sound;
        make(level);
        ASSERT_TRUE(ana.SaveLevelDataToFile(level.ToJson(), file, 0));
        EXPECT_THAT(publish(), ElementsAre(fmt::format("Error: Level 1 (Normal): {}", fault)));
    }
    // Can't be read as a level at all, and the message must still say which one it is.
    change("UPDATE `leveldata` SET `data` = 'no level' WHERE `name` = ?", file);
    EXPECT_THAT(publish(), ElementsAre(HasSubstr("Level 1 (Normal)")));
    EXPECT_EQ(server.at(there / "levels_version.txt"), "43");
    // The test's own database, from which publishing is refused whatever its levels are like.
    ana.SetDbName(name);
    EXPECT_THAT(publish(), ElementsAre("Error: Cannot publish from " + name));
}

// Each level has the same number in the game as in the database, so none may be missing in between.
TEST_F(LevelsPackTest, NoLevelIsMissingBeforeTheLast) {
    change("UPDATE `configurations` SET `published` = 0 WHERE `type` = 0 AND `level_id` > ?", "270");
    EXPECT_THAT(publish(), IsEmpty()) << "new levels may wait";
    // Four ways for a level to be missing: not published, without data, with empty data, without
    // its row in the levels. The causes stay in place and the lowest missing level is the one
    // reported, so the numbers must fall from 60 to 30 for each cause to show.
    const std::pair<const char*, const char*> causes[] = {
        {"60", "UPDATE `configurations` SET `published` = 0 WHERE `type` = 0 AND `level_id` = ?"},
        {"50", "DELETE d FROM `leveldata` d JOIN `configurations` c ON c.`name` = d.`name` "
               "WHERE `type` = 0 AND `level_id` = ?"},
        {"40", "UPDATE `leveldata` d JOIN `configurations` c ON c.`name` = d.`name` SET `data` = '' "
               "WHERE `type` = 0 AND `level_id` = ?"},
        {"30", "DELETE FROM `levels` WHERE `type` = 0 AND `level_id` = ?"}};
    for (const auto& [level, cause] : causes) {
        change(cause, level);
        EXPECT_THAT(publish(), ElementsAre(HasSubstr(fmt::format("Level {} (Normal) is missing", level))));
    }
    EXPECT_EQ(thereIs("levels_version.txt"), "42");

    // Levels 20 and 25 are missing in the database, wholly or in part. Publishing fails, but adds them, so
    // that designers can draw them.
    change("DELETE FROM `configurations` WHERE `type` = 0 AND `level_id` = ?", "20");
    // 20 loses both its versions and its row, while 25 keeps the row and loses only its versions.
    change("DELETE FROM `levels` WHERE `type` = 0 AND `level_id` = ?", "20");
    change("DELETE FROM `configurations` WHERE `type` = 0 AND `level_id` = ?", "25");
    ASSERT_TRUE(ana.PrefetchData());
    // 20 has to come first: only when it is drawn and published does the next attempt get as far
    // as 25.
    for (const int level : {20, 25}) {
        EXPECT_THAT(publish(), ElementsAre(HasSubstr(fmt::format("Level {} (Normal) is missing", level))));
        // An added level joins the group of the level before it.
        EXPECT_EQ(ana.GetLevel(level, 0)->group_id, ana.GetLevel(level - 1, 0)->group_id);
        const ConfigData made = ana.GetConfigurationsForLevelFromDatabase(level, 0).configs.at(0);
        // Fills the new version with the content of a level that can be published, as a designer
        // would by drawing.
        ASSERT_TRUE(ana.SaveLevelDataToFile(
            ana.LoadLevelJsonDataFromFile(ana.GetConfiguration(1)->filename, 0).text.value(), made.filename,
            0));
        ASSERT_TRUE(ana.UpdateConfigurationPublished(made.id, 1));
    }
    EXPECT_THAT(publish(), ElementsAre(HasSubstr("Level 40 (Normal) is missing")))
        << "30 only lacked its place: the published version is there";
}

TEST_F(LevelsPackTest, LevelsWhoseGroupIsGoneGoOutAllTheSame) {
    // The levels of this group stay, but point to a group that no longer exists. If they were left
    // out, there would be a gap from 21 on.
    change("DELETE FROM `groups` WHERE `group_id` = ?", std::to_string(ana.GetLevel(21, 0)->group_id));
    ASSERT_TRUE(ana.PrefetchData());
    EXPECT_THAT(publish(), IsEmpty());
    EXPECT_EQ(thereIs("levels_version.txt"), "42");
}

TEST_F(LevelsPackTest, TheSecondOneWaitsUntilTheFirstHasSentBoth) {
    ben.SetDbName(production);
    // Both have folders of their own but share the fixture as their view, so steps holds the
    // messages of both.
    Publisher first(*this, ana, folder / "ana");
    stepUntil(first, "Compress to zip...");
    Publisher second(*this, ben, folder / "ben");
    stepUntil(second, "Somebody else is publishing. You are next...");
    while (first.goesOn()) {
        // Checked before both take a step, so the number may appear only with the very last step
        // of the first. The second steps before him and has every chance to push in.
        EXPECT_EQ(thereIs("levels_version.txt"), "none");
        second.step();
        first.step();
    }
    EXPECT_EQ(thereIs("levels_version.txt"), "42");
    while (second.goesOn()) second.step();
    EXPECT_EQ(thereIs("levels_version.txt"), "43");
    // The zip and the number must come from the same person: 43 belongs to the pack that the
    // database kept last.
    EXPECT_EQ(thereIs("levels.zip"), textOf(ana.GetLastPublishData().second));
    EXPECT_THAT(said, IsEmpty());
}

TEST_F(LevelsPackTest, WaitsForWhoPublishesWithoutTheDatabase) {
    // Takes the turn on the server itself, without a lock in the database. The optional allows it
    // to be given back in the middle of the test.
    std::optional<ServersTurn> other(std::in_place, server.settings, folder / "somebody");
    ASSERT_TRUE(other->take());
    Publisher person(*this, ana, folder / "ana");
    stepUntil(person, "Somebody else is publishing. You are next...");
    other.reset();
    while (person.goesOn()) person.step();
    EXPECT_EQ(thereIs("levels_version.txt"), "42");
    EXPECT_THAT(said, IsEmpty());
}

TEST_F(LevelsPackTest, WhoIsGoneInTheMiddleHoldsNobodyUp) {
    std::optional<Publisher> gone(std::in_place, *this, ana, folder / "ana");
    stepUntil(*gone, "Upload to server...");  // the zip is uploaded, but its number isn't yet
    // Ends the routine where it stands, as if the program had stopped. Neither the lock nor the
    // turn on the server may outlast it for long.
    gone.reset();
    EXPECT_THAT(publish(), IsEmpty());
    // 42 was already taken by the one who is gone. The zip he left is this database's own, so no
    // question is asked about it.
    EXPECT_EQ(thereIs("levels_version.txt"), "43");
}

TEST_F(LevelsPackTest, WhoHasLostTheTurnSendsNothingMore) {
    Publisher silent(*this, ana, folder.path());
    stepUntil(silent, "Upload to SFTP...");
    SqlConnection sql(DatabaseTest::server());
    // IS_USED_LOCK returns the id of the connection that holds the lock. Killing that connection
    // frees the lock without telling the publisher, who learns of it when his next query fails.
    sql.run("KILL " + sql.run("SELECT IS_USED_LOCK('levels_production.publishing')").at(0).text(0));
    expectLog("Exception processing query 'SELECT GET_LOCK");
    while (silent.goesOn()) silent.step();
    EXPECT_THAT(said, ElementsAre(HasSubstr("others may have published since")));
    // He must notice the loss before the zip is sent, or he could overwrite what somebody else has
    // published meanwhile.
    EXPECT_EQ(thereIs("levels.zip"), "none");
}

}  // namespace
