/*
 * Runs real child processes and database servers in temporary folders, and checks that a child
 * ends with the thread that started it, that a second server can open a folder while the first
 * still has it, and that a data folder without its accounts is made anew only if no levels
 * database would be lost.
 */
#include "LocalDatabase.h"
#include "TemporaryFolder.h"

#include <gtest/gtest.h>

#include <thread>

TEST(ChildProgram, EndsWithItsThreadThoughItHearsNothing) {
    const TemporaryFolder folder;
    const Path said = folder / "said";
    std::optional<ChildProgram> deaf;
    std::thread([&] {
        // An ignored signal stays ignored across exec, so TERM can't end the sleep either.
        deaf.emplace(std::vector<std::string>{"sh", "-c", "trap '' TERM; echo up; exec sleep 20"}, said);
        // Without this wait the thread could end before the trap is set.
        while (readTextFile(said).value_or("").empty())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }).join();
    EXPECT_FALSE(deaf->finish()) << "it has slept to its end";
}

TEST(LocalDatabase, AServerThatOutlivedItsProgramIsInNobodysWay) {
    const TemporaryFolder folder;
    const Path deep = folder / std::string(100, 'd') / "database";  // no socket's path can be that long
    const LocalDatabase before(deep, LocalDatabase::Lasts::forThisRun);
    SqlConnection(before.server()).run("CREATE DATABASE levels_kept");
    // `before` still lives here, and what was made through it must be found through `own`.
    const LocalDatabase own(deep, LocalDatabase::Lasts::forThisRun);
    EXPECT_EQ(SqlConnection(own.server()).run("SHOW DATABASES LIKE 'levels%'").size(), 1u);
}

// As where the server's package keeps its scripts in a place that the program that made it didn't know.
TEST(LocalDatabase, OneThatWasMadeWithoutAccountsIsMadeAnewUnlessSomebodyHasLevelsThere) {
    const TemporaryFolder folder;
    const auto open = [&] { return LocalDatabase(folder.path(), LocalDatabase::Lasts::forThisRun).server(); };
    const auto loseAccounts = [&] {
        // The folder stays, but empty.
        removeAll(folder / "data/mysql");
        std::filesystem::create_directories(folder / "data/mysql");
    };
    open();
    loseAccounts();
    EXPECT_NO_THROW(open());
    {
        const LocalDatabase own(folder.path(), LocalDatabase::Lasts::forThisRun);
        SqlConnection(own.server()).run("CREATE DATABASE levels_kept");
    }
    loseAccounts();
    EXPECT_THROW(open(), DataError);
    EXPECT_TRUE(std::filesystem::exists(folder / "data/levels_kept"));
}
