/*
 * Tries out the log file, through crashes and a full disk, and the opening of links by a desktop
 * program. The runs that crash or exit do so in child processes, and the parent then reads the
 * files they left behind. For links, small shell scripts in a temporary folder take the place of
 * the real program.
 */
#include "TemporaryFolder.h"

#include "base/Log.h"
#include "device/Desktop.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>
#include <thread>

#include <sys/resource.h>

namespace {

using testing::HasSubstr;
using testing::Not;

// Whoever asks for help has often started the program once more.
TEST(Desktop, ALogTellsOfACrashAndOutlivesTheNextRun) {
    const TemporaryFolder folder;
    const Path log = folder / "log.txt";
    // `EXPECT_EXIT` runs this in a child process, so neither the redirected log nor the abort
    // reaches the test itself.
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
    // The second run has moved the log of the first to this name before beginning its own.
    EXPECT_THAT(
        readTextFile(folder / "log-before.txt").value(), HasSubstr("the first run\nThe program has crashed"));
}

TEST(Desktop, TheLogGoesOnOnceAFullDiskHasRoomAgain) {
    const TemporaryFolder folder;
    const Path log = folder / "log.txt";
    const auto run = [&] {
        // By default this signal kills a process that writes beyond its file size limit. Ignored,
        // it lets the write fail with an error instead, much as on a full disk.
        std::signal(SIGXFSZ, SIG_IGN);
        logInto(log);
        rlimit room{};
        getrlimit(RLIMIT_FSIZE, &room);
        for (const auto& [most, message] :
            {std::pair{room.rlim_max, "begins"}, {rlim_t{10}, "is full"}, {room.rlim_max, "has room"}}) {
            // Only the soft limit changes. A lowered hard limit couldn't be raised again without
            // special rights, and the third message needs the room back.
            const rlimit now{.rlim_cur = most, .rlim_max = room.rlim_max};
            setrlimit(RLIMIT_FSIZE, &now);
            logInfo("the disk {}", message);
        }
        // This exit flushes no buffers, so the messages must have reached the file by now.
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
    EXPECT_THAT(
        readTextFile(log).value(), AllOf(HasSubstr("the disk begins\n"), HasSubstr("the disk has room\n")));
}

// A page that no browser shows is shown by the game itself. Nobody waits for a slow desktop.
TEST(Desktop, TellsWhetherALinkWasOpenedWhenItKnows) {
    struct Case {
        const char *program, *does;
        bool opens, slow = false;
    };
    constexpr Case cases[] = {{"xdg-open", "exit 0", true}, {"xdg-open", "exit 3", false},
        {"xdg-open", "/bin/sleep 1; exit 3", false, true}, {"other", "exit 0", false}};
    // The value is copied because `setenv` may overwrite what `getenv` points to.
    const std::string path = std::getenv("PATH");
    for (const auto& [program, does, opens, slow] : cases) {
        const TemporaryFolder folder;
        replaceFile(folder / program, fmt::format("#!/bin/sh\n{}\n", does));
        std::filesystem::permissions(folder / program, std::filesystem::perms::owner_all);
        // The folder becomes the whole search path. So the case `other` finds no `xdg-open` at
        // all, and the slow script has to call `sleep` by its full path.
        setenv("PATH", folder.path().c_str(), 1);
        const LinkAnswer answer = openOnDesktop("https://example.org");
        if (slow) {
            // While the script still runs, the answer is open. It is asked again until the exit
            // code decides: 0 means opened, 3 means not.
            EXPECT_EQ(answer.opens(), std::nullopt);
        }
        while (!answer.opens()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_EQ(answer.opens(), opens) << program << ": " << does;
    }
    setenv("PATH", path.c_str(), 1);
}

}  // namespace
