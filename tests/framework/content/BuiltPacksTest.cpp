#include "content/BuiltPacks.h"
#include "TemporaryFolder.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

namespace {

TEST(BuiltPacks, AreTakenOnceAndAgainWhenThereAreOthersOrTheirCopyIsDamaged) {
    const TemporaryFolder folder;
    const Path server = folder / "server", built = server / "1a2b/island_3.uab", player = folder / "player";
    const Path own = player / "island_3.uab";
    std::filesystem::create_directories(built.parent_path());
    std::filesystem::create_directories(player);
    int operations = 0;
    watchFileOperations([&](std::string_view) { ++operations; });
    const auto copiesAtAStart = [&] {
        operations = 0;
        takeBuiltPacks(server, player);
        return operations > 0;
    };
    EXPECT_FALSE(copiesAtAStart()) << "nothing is built";

    replaceFile(built, "an island");
    std::filesystem::last_write_time(built, std::filesystem::last_write_time(built) - std::chrono::hours(1));
    EXPECT_TRUE(copiesAtAStart());
    EXPECT_EQ(readTextFile(own), "an island");
    EXPECT_FALSE(copiesAtAStart());

    for (const char* damaged : {"an isl", "an izland"}) {
        replaceFile(own, damaged);
        EXPECT_TRUE(copiesAtAStart()) << damaged;
        EXPECT_EQ(readTextFile(own), "an island");
    }
    replaceFile(built, "an island with a mill");
    EXPECT_TRUE(copiesAtAStart());
    EXPECT_EQ(readTextFile(own), "an island with a mill");
    watchFileOperations(nullptr);

    removeAll(own);
    std::filesystem::create_directory(player / "island_3.uab_tmp");  // as on a full disk
    expectLog("island_3.uab: not saved");
    EXPECT_FALSE(takeBuiltPacks(server, player));
    removeAll(player / "island_3.uab_tmp");
    EXPECT_TRUE(takeBuiltPacks(server, player));
}

TEST(BuiltPacks, ThatCannotBeReadKeepNobodyFromPlaying) {
    const TemporaryFolder folder;
    std::filesystem::create_symlink("itself", folder / "itself");
    expectLog("symbolic links");
    EXPECT_NO_THROW(takeBuiltPacks(folder.path(), folder / "player"));
}

}  // namespace
