#include "ContentBuild.h"
#include "Progress.h"

#include "base/Log.h"
#include "base/Usage.h"
#include "data/Json.h"

constexpr Usage usage{
    .leastWords = 2, .ways = "content_build CONTENT OUTPUT    makes the packs of that folder\n"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    setResourceFolder(argv[1]);  // shaders are read from there, before anything is built
    try {
        ContentBuild(argv[1], argv[2]).run();
        return 0;
    } catch (const std::exception& error) {
        endProgress();
        logError("content: {}", error.what());
        return 1;
    }
}
