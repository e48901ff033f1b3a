// Takes a picture of each level as the player first sees it, one level after another: with what is
// said of new things, if there are any. Of a level that isn't among the game's, also what the screen before
// it asks for.

#include "GameStage.h"

#include "LevelFiles.h"
#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "base/Usage.h"
#include "lessons/LevelTutorials.h"
#include "level/LevelManager.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

class Reader {
public:
    explicit Reader(const GameStageOptions& options) : m_stage(options) {}

    enum class Looks { no, atBoard, atGoalsToo };
    void meet(int number, const Path& file, Looks looks) {
        const std::optional<std::string> text = readTextFile(file);
        if (!text) throw std::runtime_error("there is no level " + file.string());
        const std::string name = file.stem().string();
        m_stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, number);
        if (!m_stage.game().feature<LevelManager>())
            m_stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        LevelManager& level = m_stage.levelManager();
        level.DestroyCurrentLevel();
        level.StartLevel(readLevelText(*text, name), {}, {}, CoreGameType::Regular, nullptr);
        Driver& driver = m_stage.driver;
        if (looks == Looks::atGoalsToo) {
            driver.wait(0.6);  // the screen with the goals has come in, and not begun to leave
            driver.picture(name + " asks");
        }
        driver.waitFor("the board", [&] { return level.boardRests() || leads(); });
        if (looks != Looks::no) {
            driver.wait(1);
            driver.picture(fmt::format("{} {}{}", number, name, leads() ? " says" : ""));
        }
        m_stage.game().levelMoments.won(level.played());
    }

private:
    bool leads() { return m_stage.game().feature<LevelTutorials>()->anyLeads(); }

    GameStage m_stage;
};

}  // namespace

constexpr Usage usage{.leastWords = 3, .ways = R"(
level_pictures FOLDER 61 80 2400x1080                       from the 61st level to the 80th
level_pictures FOLDER tests/levels/beach.level 2400x1080    a file's level, for a player who knows none of its pieces
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int width = 0, height = 0;
    if (argc > 5 || std::sscanf(argv[argc - 1], "%dx%d", &width, &height) != 2 || width < 1 || height < 1)
        return usage.refuse();
    const Path levels = contentFolder() / "levels";
    const std::vector<std::string> names = splitLines(readTextFile(levels / "LevelsDescriptor.txt").value());
    const int from = std::atoi(argv[2]), to = std::atoi(argv[3]);
    if (argc == 5 && (from < 1 || to < from || to > std::ssize(names)))
        throw std::runtime_error(fmt::format(
            "there are no levels from {} to {}: they go from 1 to {}", argv[2], argv[3], names.size()));
    Reader reader({.pictures = argv[1], .screen = {.width = width, .height = height}, .lessons = true});
    if (argc == 4) {
        constexpr int withoutLesson = 20;  // a number at which the game teaches nothing else
        reader.meet(withoutLesson, argv[2], Reader::Looks::atGoalsToo);
        return 0;
    }
    for (int number = 1; number <= to; ++number)
        reader.meet(number, levels / (names[static_cast<std::size_t>(number) - 1] + ".level"),
            number >= from ? Reader::Looks::atBoard : Reader::Looks::no);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
