#include "device/TourFolder.h"

#include "device/OnlyRun.h"
#include "text/Text.h"

#include <fstream>

namespace {

constexpr const char *ending = "-tour-files", *list = "pictures.txt";

}  // namespace

Path tourFiles(const Path& pictures, const std::string& program) { return pictures / (program + ending); }

void beginTour(const Path& written) {
    std::error_code gone;
    for (const std::string& picture : splitLines(readTextFile(written / list).value_or("")))
        std::filesystem::remove(written.parent_path() / Path(picture).filename(), gone);
    std::vector<Path> old;
    for (const auto& entry : std::filesystem::directory_iterator(written))
        if (entry.path().filename() != OnlyRun::lockFile) old.push_back(entry.path());
    for (const Path& each : old) removeAll(each);
}

void listTourPicture(const Path& written, const std::string& picture) {
    if (written.string().ends_with(ending)) std::ofstream(written / list, std::ios::app) << picture << '\n';
}
