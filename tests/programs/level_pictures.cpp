// Takes a picture of each level as the player first sees it, one level after another: with what is
// said of new things, if there are any.

#include "game/GameStage.h"

#include "LevelMoments.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "base/Usage.h"
#include "lessons/LevelTutorials.h"
#include "level/LevelManager.h"
#include "level/LevelPicture.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

class Reader {
public:
    explicit Reader(const GameStageOptions& options) : m_stage(options) {}

    void meet(int number, const std::string& name, bool looks) {
        const Path file = contentFolder() / "levels" / (name + ".level");
        m_stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, number);
        if (!m_stage.game().feature<LevelManager>())
            m_stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        LevelManager& level = m_stage.levelManager();
        level.DestroyCurrentLevel();
        level.StartLevel(
            readLevelPicture(readTextFile(file).value(), name), {}, {}, CoreGameType::Regular, nullptr);
        Driver& driver = m_stage.driver;
        driver.waitFor("the board", [&] { return level.boardRests() || leads(); });
        if (looks) {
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

constexpr Usage usage{.leastWords = 4, .ways = R"(
level_pictures FOLDER 61 80 2400x1080    from the 61st level to the 80th
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int width = 0, height = 0;
    if (std::sscanf(argv[4], "%dx%d", &width, &height) != 2) return usage.refuse();
    const std::string list = readTextFile(contentFolder() / "levels/LevelsDescriptor.txt").value();
    Reader reader({.pictures = argv[1], .screen = {.width = width, .height = height}, .lessons = true});
    int number = 0;
    for (const std::string& name : splitLines(list))
        if (++number <= std::atoi(argv[3])) reader.meet(number, name, number >= std::atoi(argv[2]));
}
