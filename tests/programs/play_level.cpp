// Plays one of the levels without the rest of the game: in a window, or by itself, leaving pictures.
//
//     play_level crab               to be played by hand
//     play_level crab FOLDER 5 0.1  plays five moves and writes a picture of every tenth of a second

#include "../game/board_view/LevelStage.h"
#include "level/LevelPicture.h"
#include "run/GreedyPlayer.h"

#include <fmt/core.h>

int main(int argc, char** argv) {
    if (argc != 2 && argc != 5) {
        fmt::print(stderr, "usage: play_level LEVEL [PICTURES MOVES SECONDS]\n");
        return 2;
    }
    const std::string name = argv[1];
    const std::string text = readTextFile(Path(CONTENT_FOLDER) / "levels" / (name + ".level")).value_or("");
    const bool byHand = argc == 2;
    LevelStage stage(readLevelPicture(text, name),
        {.number = 10, .offScreen = !byHand, .pictures = byHand ? "" : argv[2]});
    if (byHand) {
        stage.engine.run();
        return 0;
    }
    GreedyPlayer player(stage.board());
    const int moves = std::stoi(argv[3]);
    const Seconds step = std::stod(argv[4]);
    stage.settle();
    for (int move = 0; move < moves; ++move) {
        const Slot* const slot = player.choose();
        if (!slot) break;
        stage.tap(slot->x(), slot->y());
        for (Seconds gone = 0; gone < 2; gone += step) {
            stage.driver.picture(fmt::format("move {} {:.2f}", move + 1, gone));
            stage.driver.wait(step);
        }
        stage.settle();
    }
    return 0;
}
