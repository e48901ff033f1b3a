/*
 * Checks that the level database stays whole and looks the same to everybody when several
 * designers work on it, when its tables are old, and when connections are lost. A test changes the
 * database through one LevelsDb and then compares what another one sees, or the stored content
 * itself. A LevelsDb answers from what it has loaded, so PrefetchData has to come before such a
 * comparison. For lost connections, a Cutter stands between the designer and the server.
 */
#include "TestDatabase.h"

#include "Cutter.h"
#include "design/Level.h"

#include <set>

namespace {

using testing::ElementsAre;

class LevelsDbTest : public DatabaseTest {
protected:
    int addGroup(LevelsDb& designer, int type = 0, int count = 2) {  // returns the id of its first version
        NewLevels group = newGroup(designer, type, count);
        // EXPECT, because ASSERT can't be used in a function that returns a value.
        EXPECT_TRUE(designer.AddGroupsLevelsConfigs(group));
        // Read only after the adding, which may give out other ids than newGroup proposed.
        return group.configs[0].id;
    }
    // All that a designer sees, as text.
    std::string seenBy(const LevelsDb& designer) {
        // Groups, levels and versions stay in the order in which the designer gets them, so a
        // different order counts as a difference, too. A level without versions still gets its
        // line.
        std::string all;
        for (int type = 0; type < 5; ++type)
            for (const GroupInfo& group : designer.GetGroupsInfoOfType(type))
                for (const LevelData& level : designer.GetLevelsForGroup(group.id, type)) {
                    all += fmt::format("{}/{}/{} {}:", type, group.id, level.id, level.name);
                    for (const ConfigData& it :
                        designer.GetConfigurationsForLevelFromDatabase(level.id, type).configs)
                        all += fmt::format(" {}{}{}{}{}{}{} {}", it.id, it.filename, it.current, it.published,
                            it.qa, it.approved, it.difficulty, it.date);
                    all += "\n";
                }
        return all;
    }
};

TEST_F(LevelsDbTest, AnythingTypedIsOnlyAName) {
    const int config = addGroup(ana);
    const int level = ana.GetConfiguration(config)->level_id;
    // Quotes, a whole statement, placeholders, a backslash and characters of four bytes must come
    // back exactly as typed.
    for (const std::string typed :
        {"O'Hara's \"pier\"", "x'; DROP TABLE `levels`; --", "100% %s ? @name \\", "Krabbe 🦀 蟹", ""}) {
        EXPECT_TRUE(ana.UpdateLevelName(level, 0, typed));
        EXPECT_TRUE(ana.UpdateGroupName(1, typed));
        ben.PrefetchData();
        EXPECT_EQ(ben.GetLevel(level, 0)->name, typed);
        EXPECT_THAT(content(), testing::HasSubstr("1|" + typed + "|0|"));
    }
    // A name that is too long is refused, not cut.
    expectLog("Data too long");
    EXPECT_FALSE(ana.UpdateLevelName(level, 0, std::string(51, 'x')));
    // The name from the last round of the loop must still be there.
    EXPECT_EQ(ana.GetLevel(level, 0)->name, "");
}

TEST_F(LevelsDbTest, TwoWhoAddAtTheSameMomentBothKeepTheirWork) {
    addGroup(ana);
    ben.PrefetchData();
    // The first group has id 1, with levels and versions 1 and 2. Both designers now propose group
    // 2 with levels and versions 3 and 4. Ana is first and keeps them; ben's become group 3 with 5
    // and 6, and the references between his new rows must follow.
    NewLevels anas = newGroup(ana), bens = newGroup(ben);  // both get the same ids
    EXPECT_EQ(anas.configs[0].id, bens.configs[0].id);
    EXPECT_TRUE(ana.AddGroupsLevelsConfigs(anas));
    EXPECT_TRUE(ben.AddGroupsLevelsConfigs(bens));
    EXPECT_EQ(bens.groups[0].id, 3);
    EXPECT_EQ(bens.levels[1].id, 6);
    EXPECT_EQ(bens.configs[1].level_id, 6);
    EXPECT_EQ(ben.GetConfigByFileName(bens.configs[1].filename)->id, 6);
    // Another version of an existing level gets that level's number.
    NewLevels version{.configs = {{.id = 5, .level_id = 1, .filename = "one.json", .date = dateText()}}};
    EXPECT_TRUE(ana.AddGroupsLevelsConfigs(version));
    // The proposed id 5 is taken by now, and 6 is the highest, so the version becomes 7.
    EXPECT_EQ(version.configs[0].id, 7);
    EXPECT_EQ(version.configs[0].level_id, 1);
    ana.PrefetchData();
    ben.PrefetchData();
    EXPECT_EQ(ana.GetGroupsCountOfType(0), 3);
    EXPECT_EQ(seenBy(ana), seenBy(ben));
}

TEST_F(LevelsDbTest, ADatabaseOfAnOlderProgramGetsWhatItLacks) {
    addGroup(ana);
    SqlConnection root(server(), name);
    // One whole table and one column are taken away; PrefetchData must bring back both. Rows that
    // were there already get 0 in the new column.
    root.run("DROP TABLE `publishes`");
    root.run("ALTER TABLE `configurations` DROP COLUMN `abc`");
    LevelsDb opening(server());
    opening.SetDbName(name);
    EXPECT_TRUE(opening.PrefetchData());
    EXPECT_EQ(opening.GetConfiguration(1)->abc, 0);
    EXPECT_TRUE(opening.UpdateConfigurationAbc(1, 2));
    EXPECT_TRUE(opening.AddPublish(7, Bytes(10)));
    EXPECT_EQ(opening.GetLastPublishId(), 7);

    // Levels can also be opened by a user who may not make tables.
    root.run("DROP TABLE `publishes`");
    root.run("CREATE USER `guest`");
    // Enough to read and change rows, but not to create the table that has just been dropped
    // again. The attempt is denied and logged, and loading must succeed all the same.
    root.run("GRANT SELECT, INSERT, UPDATE, DELETE ON `" + name + "`.* TO `guest`");
    DatabaseServer asGuest = server();
    asGuest.user = "guest";
    LevelsDb guest(asGuest);
    guest.SetDbName(name);
    expectLog("denied");
    EXPECT_TRUE(guest.PrefetchData());
    EXPECT_EQ(guest.GetLevelsForGroup(1, 0).size(), 2u);
    EXPECT_TRUE(guest.UpdateLevelName(1, 0, "pier"));
}

TEST_F(LevelsDbTest, WhoseMachineIsGoneInTheMiddleOfASaveKeepsNobodyFromSaving) {
    const ConfigData version = *ana.GetConfiguration(addGroup(ana));
    SqlConnection gone(server(), name);  // the server never hears that it ends
    // Isn't committed, so the row stays locked for as long as this connection lives, which is
    // until the end of the test. Ben's save has to get through in spite of it.
    gone.run("UPDATE `docs` SET `value` = 'begun' WHERE `key` = 'version'");
    EXPECT_TRUE(ben.SaveLevelDataToFile("{}", version.filename, 0));
}

// The connection is cut at each place of each change. The change must be made wholly or not at all, and the
// designer must see the result.
TEST_F(LevelsDbTest, AConnectionMayGoInTheMiddleOfEachChange) {
    const int config = addGroup(ana);
    addGroup(ana, 1);
    const ConfigData first = *ana.GetConfiguration(config);
    std::string file;
    struct Case {
        const char* what;
        std::function<bool(LevelsDb&)> change;
        bool addsEachTime = false;  // if false, a second change has the same result as the first
    };
    const Case cases[] = {
        {"add a version",
            [&](LevelsDb& designer) {
                NewLevels version{.configs = {{.id = designer.getFreeUniqueConfigID(),
                                      .level_id = 1,
                                      .filename = file,
                                      .date = dateText()}},
                    .data = {{file, "{}"}}};
                // A cut attempt may have stored the version although its answer was lost. The next
                // attempt then can't add the same file again, and finding it counts as done.
                return designer.AddGroupsLevelsConfigs(version) || designer.GetConfigByFileName(file);
            }},
        {"save",
            [&](LevelsDb& designer) {
                return designer.SaveLevelDataToFile(R"({"turnsMax":7})", first.filename, 1);
            }},
        {"name a level", [&](LevelsDb& designer) { return designer.UpdateLevelName(1, 0, "pier"); }},
        {"try one", [&](LevelsDb& designer) { return designer.SetMarkedForQA(config); }},
        {"publish",
            [&](LevelsDb& designer) {
                return designer.PublishLevels({first, *ana.GetConfiguration(config + 1)});
            }},
        {"keep a pack",
            [&](LevelsDb& designer) {
                // More than the 65536 bytes that the Cutter reads at once, so a cut can also fall
                // inside the pack.
                return designer.AddPublish(designer.GetLastPublishId() + 1, Bytes(100'000));
            },
            true},
    };
    expectLog("Exception processing query");
    for (const Case& each : cases)
        for (const bool lastArrives : {false, true}) {
            // A name for each of the two rounds, or the second would find the version that the
            // first has added.
            file = lastArrives ? "b.json" : "a.json";
            // Starts with the content before the change. With the content after it there may be
            // two states; a third would be a change made by halves.
            std::set<std::string> states{content()};
            int cuts = 0;
            // Cuts one message later each time, until the limit lies behind the last message of
            // the change and it succeeds.
            for (bool done = false; !done; ++cuts) {
                Cutter line(server());
                LevelsDb designer(line.server());
                designer.SetDbName(name);
                // Loads before the limit is set, so that the cuts hit the change and not the
                // loading.
                ASSERT_TRUE(designer.PrefetchData());
                line.cutAfter(cuts, lastArrives);
                done = each.change(designer);
                states.insert(content());
                line.cutAfter(Cutter::never);
                // Without a limit again, the designer must come to see what ana sees, whether or
                // not the cut change was made.
                EXPECT_TRUE(designer.PrefetchData());
                ana.PrefetchData();
                EXPECT_EQ(seenBy(designer), seenBy(ana)) << each.what << ", cut " << cuts;
            }
            // Counts the successful attempt, too: 6 means that five were cut before it. Fewer
            // would hint that the change didn't go through the Cutter.
            EXPECT_GT(cuts, 5) << each.what;
            EXPECT_TRUE(each.addsEachTime || states.size() <= 2) << each.what;
        }
}

}  // namespace
