#include "support/TemporaryFolder.h"

#include "base/Log.h"
#include "device/Desktop.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>

namespace {

using testing::HasSubstr;
using testing::Not;

// Whoever asks for help has often started the program once more.
TEST(Desktop, ALogTellsOfACrashAndOutlivesTheNextRun) {
    const TemporaryFolder folder;
    const Path log = folder / "log.txt";
    const auto run = [&](const char* message) {
        logInto(log);
        logInfo("{}", message);
        std::abort();
    };
    EXPECT_EXIT(run("the first run"), testing::KilledBySignal(SIGABRT), "");
    EXPECT_THAT(readTextFile(log).value(), HasSubstr("the first run\nThe program has crashed: Aborted\n"));
    EXPECT_EXIT(run("the second run"), testing::KilledBySignal(SIGABRT), "");
    EXPECT_THAT(
        readTextFile(log).value(), AllOf(HasSubstr("the second run"), Not(HasSubstr("the first run"))));
    EXPECT_THAT(
        readTextFile(folder / "log-before.txt").value(), HasSubstr("the first run\nThe program has crashed"));
}

// A page that no browser shows is shown by the game itself.
TEST(Desktop, KnowsWhetherALinkWasOpened) {
    struct Case {
        const char *program, *does;
        bool opens;
    };
    constexpr Case cases[] = {{"xdg-open", "exit 0", true}, {"xdg-open", "exit 3", false},
        {"xdg-open", "exec /bin/sleep 2", true}, {"other", "exit 0", false}};
    const std::string path = std::getenv("PATH");
    for (const auto& [program, does, opens] : cases) {
        const TemporaryFolder folder;
        replaceFile(folder / program, fmt::format("#!/bin/sh\n{}\n", does));
        std::filesystem::permissions(folder / program, std::filesystem::perms::owner_all);
        setenv("PATH", folder.path().c_str(), 1);
        EXPECT_EQ(openOnDesktop("https://example.org"), opens) << program << ": " << does;
    }
    setenv("PATH", path.c_str(), 1);
}

}  // namespace
