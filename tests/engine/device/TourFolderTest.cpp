#include "device/TourFolder.h"

#include "TemporaryFolder.h"
#include "device/OnlyRun.h"

#include <gmock/gmock.h>

#include <set>

namespace {

std::set<std::string> filesIn(const Path& folder) {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (!entry.is_directory()) names.insert(entry.path().lexically_relative(folder));
    return names;
}

}  // namespace

TEST(TourFolder, ATourDeletesOnlyWhatItsProgramsLastOneHasMade) {
    const TemporaryFolder folder;
    const std::set<std::string> own = {"01 cat.png", "files/letter.txt", "player/log.txt"};
    for (const std::string& name : own) {
        std::filesystem::create_directories((folder / name).parent_path());
        replaceFile(folder / name, "mine");
    }
    const auto tour = [&](const std::string& program, const std::string& picture) {
        const Path written = tourFiles(folder.path(), program);
        std::filesystem::create_directory(written);
        const OnlyRun run(written);
        beginTour(written);
        EXPECT_EQ(filesIn(written), std::set<std::string>{OnlyRun::lockFile});
        replaceFile(written / "state", program);
        listTourPicture(written, picture);
        replaceFile(folder / picture, program);
    };
    tour("game", "01 loading.png");
    tour("editor", "01 desk.png");
    listTourPicture(folder.path(), "01 cat.png");  // this program isn't on a tour
    tour("game", "02 island.png");
    std::set<std::string> left = filesIn(folder.path());
    std::erase_if(left, [](const std::string& name) { return name.find("-tour-files/") != name.npos; });
    std::set<std::string> expected = own;
    expected.insert({"01 desk.png", "02 island.png"});
    EXPECT_EQ(left, expected);
}
