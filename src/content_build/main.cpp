#include "ContentBuild.h"
#include "Progress.h"

#include "base/Log.h"
#include "data/Json.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        logError("usage: content_build CONTENT OUTPUT");
        return 2;
    }
    setResourceFolder(argv[1]);  // where shaders are found before anything is built
    try {
        ContentBuild(argv[1], argv[2]).run();
        return 0;
    } catch (const std::exception& error) {
        endProgress();
        logError("content: {}", error.what());
        return 1;
    }
}
