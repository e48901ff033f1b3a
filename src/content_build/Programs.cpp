#include "Programs.h"

#include "data/Json.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

void runProgram(const Words& command, std::string_view what) {
    std::vector<char*> arguments;
    for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    const int said = ::memfd_create("said", MFD_CLOEXEC);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, said, 1);
    posix_spawn_file_actions_adddup2(&files, said, 2);
    pid_t child = 0;
    const int failed = posix_spawnp(&child, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    int status = -1;
    if (!failed) ::waitpid(child, &status, 0);
    std::string message(4000, '\0');
    message.resize(
        static_cast<std::size_t>(std::max<ssize_t>(::pread(said, message.data(), message.size(), 0), 0)));
    ::close(said);
    if (status != 0)
        throw DataError(
            fmt::format("{}: {} failed: {}", what, command[0], failed ? "it is not installed" : message));
}

void runPython(Words script, const Path& cache, std::string_view what) {
    script.insert(script.begin(), {"env", "PYTHONPYCACHEPREFIX=" + (cache / "python").string(), "python3"});
    runProgram(script, what);
}
