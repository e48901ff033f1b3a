#include "ContentBuild.h"
#include "common/Progress.h"

#include "base/Log.h"
#include "base/Usage.h"
#include "files/Files.h"

constexpr Usage usage{
    .leastWords = 2, .ways = "content_build CONTENT OUTPUT    makes the packs of that folder\n"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    setResourceFolder(argv[1]);  // shaders are read from there, before anything is built
    std::string faults;
    addLogSink([&](LogLevel level, const std::string& message) {
        if (level == LogLevel::error) faults += message + "\n";
    });
    try {
        ContentBuild(argv[1], argv[2]).run();
        return 0;
    } catch (const std::exception& error) {
        endProgress();
        // scripts/build says it once more at its end, below the lines of the program that runs all steps.
        replaceFile(Path(argv[2]) / "content.faults", fmt::format("{}\n{}", error.what(), faults));
        logError("content: {}", error.what());
        return 1;
    }
}
