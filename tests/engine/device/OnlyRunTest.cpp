#include "device/OnlyRun.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// What a second program on the folder finds: whether it is the first.
bool anotherIsFirst(const Path& folder) {
    const pid_t other = fork();
    if (other == 0) _exit(OnlyRun(folder).isFirst() ? 1 : 0);
    int status = 0;
    waitpid(other, &status, 0);
    return WEXITSTATUS(status) == 1;
}

TEST(OnlyRun, TheSecondCallsTheFirstUntilThatIsGone) {
    const TemporaryFolder folder, elsewhere;
    {
        OnlyRun first(folder.path());
        EXPECT_TRUE(first.isFirst());
        EXPECT_FALSE(first.wasCalled());
        EXPECT_TRUE(anotherIsFirst(elsewhere.path()));
        EXPECT_FALSE(first.wasCalled());
        EXPECT_FALSE(anotherIsFirst(folder.path()));
        EXPECT_TRUE(first.wasCalled());
        EXPECT_FALSE(first.wasCalled());
    }
    EXPECT_TRUE(anotherIsFirst(folder.path()));
}

}  // namespace
