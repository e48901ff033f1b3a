#include "device/TourFolder.h"

#include "text/Text.h"

#include <fstream>

namespace {

constexpr const char *ending = "-tour-files", *list = "pictures.txt";

}  // namespace

Path beginTour(const Path& pictures, const std::string& program) {
    const Path written = pictures / (program + ending);
    std::error_code gone;
    for (const std::string& picture : splitLines(readTextFile(written / list).value_or("")))
        std::filesystem::remove(pictures / Path(picture).filename(), gone);
    removeAll(written);
    return written;
}

void listTourPicture(const Path& written, const std::string& picture) {
    if (written.string().ends_with(ending)) std::ofstream(written / list, std::ios::app) << picture << '\n';
}
