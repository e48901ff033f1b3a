/*
 * Checks that saves leave whole files and that reads tell a missing file from one that fails.
 * `watchFileOperations` sets a callback that hears of the steps of a save or a read, which lets a
 * test break in midway. The callback stays set after the call it was meant for, so each test that
 * sets one takes it off with `nullptr`.
 */
#include "TemporaryFolder.h"
#include "support/ExpectLog.h"

#include "data/Json.h"

#include <gmock/gmock.h>

namespace {

TEST(Files, ASaveThatIsCutOffLeavesTheOldOrTheNewContentWhole) {
    struct Killed {};
    for (const std::string_view last : {"open", "write", "flush", "rename"}) {
        const TemporaryFolder folder;
        ASSERT_TRUE(replaceFile(folder / "state", "old"));
        watchFileOperations([&](std::string_view operation) {
            // The exception ends the save at this step, as a killed process would. With `rename`
            // the new content is already in place; with the three earlier steps the old file is
            // still untouched.
            if (operation == last) throw Killed();
        });
        EXPECT_THROW(replaceFile(folder / "state", "new content"), Killed);
        // Without this, the save of "next" would be broken off as well.
        watchFileOperations(nullptr);
        EXPECT_EQ(readTextFile(folder / "state"), last == "rename" ? "new content" : "old");
        // Files that the interrupted write has left behind don't disturb the next one.
        EXPECT_TRUE(replaceFile(folder / "state", "next"));
        EXPECT_EQ(readTextFile(folder / "state"), "next");
    }
}

TEST(Files, WhatCannotBeWrittenIsSaidAndChangesNothing) {
    const TemporaryFolder folder;
    expectLog("not saved, opening failed");
    EXPECT_FALSE(replaceFile(folder / "missing/state", "new"));
    EXPECT_EQ(readFile(folder / "missing/state"), std::nullopt);
    EXPECT_EQ(readFile(folder.path()), std::nullopt);
}

// This link leads to a file that no program may read, like a file on a disk that fails.
TEST(Files, AReadThatFailsIsTriedAgainAndNeverCountsAsMissing) {
    const TemporaryFolder folder;
    std::filesystem::create_symlink("/proc/self/mem", folder / "state");
    EXPECT_THROW(readFileOrThrow(folder / "state"), DataError);
    expectLog("can't be read");
    EXPECT_EQ(readFile(folder / "state"), std::nullopt);
    EXPECT_EQ(readFileOrThrow(folder / "missing"), std::nullopt);

    // When the first read fails, a good file takes the place of the link, so the second attempt
    // succeeds.
    watchFileOperations([&](std::string_view operation) {
        if (operation == "failed read") replaceFile(folder / "state", "there again");
    });
    EXPECT_EQ(readTextFileOrThrow(folder / "state"), "there again");
    watchFileOperations(nullptr);
}

TEST(Files, WhatIsSetAsideStaysApart) {
    const TemporaryFolder folder;
    for (const char* content : {"first", "second"}) {
        replaceFile(folder / "state", content);
        setAside(folder / "state");
        EXPECT_FALSE(std::filesystem::exists(folder / "state"));
    }
    // Nothing is left to set aside here, and the call must leave the two earlier files alone.
    setAside(folder / "state");
    EXPECT_EQ(readTextFile(folder / "state_aside1"), "first");
    EXPECT_EQ(readTextFile(folder / "state_aside2"), "second");
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    // `a/../b.json` comes back to the folder and stays inside, while `a/../../b` climbs one step
    // too far. `..a` is an ordinary name. The empty name and `.` mean the folder itself, not
    // something in it, and are refused.
    for (const char* name : {"a.json", "a/b.json", "a/../b.json", "..a"})
        EXPECT_TRUE(staysInside("pack", name)) << name;
    for (const char* name : {"", "..", "../a", "a/../../b", "/etc/passwd", "."})
        EXPECT_FALSE(staysInside("pack", name)) << name;
}

}  // namespace
