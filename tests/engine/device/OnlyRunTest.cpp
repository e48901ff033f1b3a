#include "device/OnlyRun.h"
#include "TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <future>

namespace {

enum Finds { nobody, somebody, somebodySilent };

// Starts a second program on this folder. Returns whom that one finds there.
Finds anotherFinds(const Path& folder) {
    const pid_t other = fork();
    if (other == 0) {
        const OnlyRun run(folder);
        _exit(run.isFirst() ? nobody : run.otherAnswers() ? somebody : somebodySilent);
    }
    int status = 0;
    waitpid(other, &status, 0);
    return static_cast<Finds>(WEXITSTATUS(status));
}

TEST(OnlyRun, TheSecondCallsTheFirstUntilThatIsGone) {
    const TemporaryFolder folder, elsewhere;
    {
        OnlyRun first(folder.path());
        EXPECT_TRUE(first.isFirst());
        EXPECT_FALSE(first.wasCalled());
        EXPECT_EQ(anotherFinds(elsewhere.path()), nobody);
        EXPECT_FALSE(first.wasCalled());
        auto answers = std::async(std::launch::async, [&] {
            for (int i = 0; i < 1000; ++i, usleep(10'000))
                if (first.wasCalled()) return true;
            return false;
        });
        EXPECT_EQ(anotherFinds(folder.path()), somebody);
        EXPECT_TRUE(answers.get());
        EXPECT_FALSE(first.wasCalled());
        EXPECT_EQ(anotherFinds(folder.path()), somebodySilent);
    }
    EXPECT_EQ(anotherFinds(folder.path()), nobody);
}

TEST(OnlyRun, BeginsWhenTheLastIsStillEnding) {
    const TemporaryFolder folder;
    std::array<int, 2> begun{};
    ASSERT_EQ(pipe(begun.data()), 0);
    const pid_t last = fork();
    if (last == 0) {
        const OnlyRun run(folder.path());
        const bool told = write(begun[1], "!", 1) == 1;
        usleep(200'000);
        _exit(told && run.isFirst() ? 0 : 1);
    }
    char first = 0;
    EXPECT_EQ(read(begun[0], &first, 1), 1);
    EXPECT_TRUE(OnlyRun(folder.path()).isFirst());
    int status = 1;
    waitpid(last, &status, 0);
    EXPECT_EQ(status, 0);
    for (const int end : begun) close(end);
}

}  // namespace
