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

}  // namespace
