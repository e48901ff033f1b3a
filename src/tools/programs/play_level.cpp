// Plays one level without the rest of the game: in a window, or by itself, leaving pictures.

#include "LevelStage.h"

#include "LevelFiles.h"
#include "OwnFolders.h"
#include "QuorbSimulator.h"
#include "base/Usage.h"
#include "render/Window.h"
#include "run/GreedyPlayer.h"
#include "text/Text.h"

#include <cstdio>

namespace {

Level levelNamed(const std::string& name) {
    if (const std::optional<PublishedLevel> level = publishedLevelNamed(name))
        return readLevelText(level->text, level->name);
    const bool isFile = name.find_first_of("/.") != name.npos;
    const std::optional<std::string> text =
        readTextFile(isFile ? Path(name) : contentFolder() / "levels" / (name + ".level"));
    if (!text) throw std::runtime_error("there is no level " + name);
    return readLevelText(*text, name);
}

// Cuts the screen's size, such as "@1280x960", off the name, and returns it.
glm::ivec2 screenIn(std::string& name) {
    glm::ivec2 screen = LevelStage::Options().screen;
    const std::size_t at = name.rfind('@');
    if (at != name.npos && std::sscanf(name.c_str() + at, "@%dx%d", &screen.x, &screen.y) == 2)
        name.resize(at);
    return screen;
}

void playMove(LevelStage& stage, GreedyPlayer& player, const char* move, Seconds step) {
    int x = 0, y = 0;
    if (std::sscanf(move, "%d,%d", &x, &y) != 2) {
        const Slot* const best = player.choose();
        if (!best) return;
        x = best->x();
        y = best->y();
    }
    constexpr Seconds watched = 2;  // longer if something big is still going on
    stage.tap(x, y);
    const auto goesOn = [&] { return stage.result() == LevelStage::Result::playing && !stage.rests(); };
    for (Seconds gone = 0; gone < watched || goesOn(); gone += step) {
        stage.driver.picture(move);
        stage.driver.wait(step);
    }
    stage.settle();
}

void playItself(LevelStage& stage, const Level& level, int games) {
    auto& simulator = stage.engine.scene.create("Simulator").add<QuorbSim::QuorbSimulator>();
    simulator.simulationDataUpdate(
        {.seedStart = 1, .seedEnd = games + 1, .simulationMaximumGamesNumber = games});
    simulator.OnNextGame.connect([&](int seed) { simulator.continueWith(stage.restart(level, seed)); });
    simulator.startSimulation(stage.board());
    while (simulator.running()) stage.driver.wait(1);
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
play_level crab                        to be played by hand; a file's path will do as well, also of
                                       the editor's JSON, and levels.zip:21 for one that was published
play_level crab FOLDER 0.1 3,4 best    taps the cell in column 3 and row 4, then the best one, and writes a picture
                                       of every tenth of a second
play_level crab@1280x960 FOLDER 1 best on a screen of that size
play_level crab plays 50               fifty games by the solver that taps the largest group, and how they went
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    const bool playsItself = argc == 4 && std::string_view(argv[2]) == "plays",
               byHand = argc < 5 && !playsItself;
    // The number of games, or the seconds between two pictures.
    const double number = byHand ? 1 : numberFrom<double>(argv[3]).value_or(0);
    if (number <= 0) return usage.refuse();
    std::string name = argv[1];
    const glm::ivec2 screen = screenIn(name);
    LevelStage stage(levelNamed(name),
        {.number = 10, .screen = screen, .offScreen = !byHand, .pictures = argc < 5 ? "" : argv[2]});
    if (playsItself) {
        playItself(stage, levelNamed(name), static_cast<int>(number));
        return 0;
    }
    if (byHand) {
        stage.engine.window.needDisplay();
        stage.engine.run();
        return 0;
    }
    stage.settle();
    GreedyPlayer player(stage.board());
    for (int i = 4; i < argc; ++i) playMove(stage, player, argv[i], number);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
