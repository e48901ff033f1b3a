// Can every level be won? A finger plays each in the real game, from its loading screen over its reward to the island, until it
// is won.
//
//     win_levels FOLDER             all of them
//     win_levels FOLDER 21-30 44    some

#include "game/GameStage.h"

#include "Crew.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "Story.h"
#include "base/Log.h"
#include "level/LevelManager.h"
#include "render/Png.h"
#include "text/Text.h"

#include <cstdio>

namespace {

// What was missing when the moves ran out; nothing after a win.
std::string playOnce(Diary& diary, int number, int attempt) {
    GameStage stage({.screen = {.width = 800, .height = 360}, .lessons = attempt == 1});
    diary.takePicture = [&](const Path& file) { replaceFile(file, writePng(stage.engine.picture())); };
    stage.driver.setFrame(1.0 / 30);
    stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, number);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    LevelPlayer player(stage.driver);
    while (player.play(1)) diary.press(fmt::format("taps {}", player.lastTap().ToString()));
    std::string missing;
    for (const Quorb::Goal& goal : stage.levelManager().board()->goals())
        if (!goal.reached())
            missing +=
                fmt::format("{} {} ", goal.count.Value() - goal.currentAmount.Value(), enumName(goal.type));
    if (missing.empty()) leaveWonLevel(stage.driver);
    diary.look();
    constexpr int tries = 12, hard = 30;
    if (attempt == tries && !missing.empty())
        diary.find(hard, fmt::format("Level {} isn't won in {} tries", number, tries), "Missing: " + missing);
    diary.takePicture = {};
    return attempt == tries ? "" : missing;
}

void winLevel(Diary& diary, int number) {
    LooseRandom::repeat();
    setConsoleLogLevel(LogLevel::warning);
    for (int attempt = 1; !playOnce(diary, number, attempt).empty(); ++attempt) diary.count("lost tries");
    diary.count("levels");
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc < 2) return std::puts("usage: win_levels FOLDER [FROM[-TO]...]"), 2;
    const auto list = readTextFile(contentFolder() / "levels/LevelsDescriptor.txt").value();
    std::vector<std::string> asked(argv + 2, argv + argc);
    if (asked.empty()) asked.push_back(fmt::format("1-{}", splitLines(list).size()));
    Crew crew(argv[1]);
    for (const std::string& range : asked) {
        int from = 0, to = 0;
        if (std::sscanf(range.c_str(), "%d-%d", &from, &to) < 2) to = from;
        for (int number = from; number <= to; ++number)
            crew.add(fmt::format("level {}", number), fmt::format("win_levels {} {}", argv[1], number),
                [number](Diary& diary) { winLevel(diary, number); });
    }
    return crew.play({.question = "Can every level be won?", .answerWhenGood = "Yes, each of them was."});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
