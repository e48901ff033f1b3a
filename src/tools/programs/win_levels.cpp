// Can every level be won? A finger plays each in the real game, from its loading screen over its reward to
// the island, until it is won.

#include "GameStage.h"

#include "Crew.h"
#include "LevelFiles.h"
#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "Story.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "design/Playable.h"
#include "level/LevelManager.h"
#include "packs/Zip.h"
#include "render/Png.h"
#include "run/Curve.h"
#include "text/Text.h"

#include <cstdio>

namespace {

const Path shipped = programFolder() / "content";

// A zip with the shipped levels, in which this level replaces those with the given numbers.
Bytes zipWith(const Path& level, const std::vector<int>& numbers) {
    // The same bytes that were read go into the zip. The result of playableLevel isn't kept.
    const std::optional<Bytes> text = readFile(level);
    if (!text) throw DataError("there is no level " + level.string());
    playableLevel(textOf(*text), level.string());
    const Zip zip(shipped / "levels.zip");
    std::map<std::string, Bytes> members;
    for (const std::string& name : zip.names()) members[name] = zip.read(name).value();
    // The descriptor has one name on each line, and a level's number is its line counted from 1.
    // Level 44 is therefore entry 43, and its member is that name with ".json". If several numbers
    // are given, each gets a copy of the same level.
    const std::vector<std::string> listed = splitLines(textOf(members.at("LevelsDescriptor.txt")));
    for (const int number : numbers)
        members[listed.at(static_cast<std::size_t>(number) - 1) + ".json"] = *text;
    return zipOf(members);
}

// Fills a folder with what the game ships, but with these levels.
void makeContent(const Path& folder, const Bytes& levels) {
    // Links everything except the levels, so only the changed zip takes up space. That name has to
    // stay free, since the new file is put there.
    for (const auto& file : std::filesystem::directory_iterator(shipped))
        if (file.path().filename() != "levels.zip")
            std::filesystem::create_symlink(file.path(), folder / file.path().filename());
    replaceFile(folder / "levels.zip", levels);
}

// Plays a level once. Returns what was missing when the moves ran out; nothing after a win or the last try.
std::string playOnce(Diary& diary, int number, int attempt, const Path& content) {
    // Each attempt gets a stage of its own, so nothing in the stage is left from the lost one.
    // Lessons are on in the first attempt only.
    GameStage stage({.screen = {.width = 800, .height = 360}, .lessons = attempt == 1, .content = content});
    // This refers to the local stage, so it is cleared below, before the stage goes away at the
    // end of the attempt.
    diary.takePicture = [&](const Path& file) { replaceFile(file, writePng(stage.engine.picture())); };
    stage.driver.setFrame(1.0 / 30);
    stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, number);
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    LevelPlayer player(stage.driver);
    while (player.play(1)) diary.press(fmt::format("taps {}", player.lastTap().ToString()));
    // Stays empty if each goal is reached, which is how a win is recognised from here on. A goal
    // of 20 with 17 done adds a 3 and the name of its type.
    std::string missing;
    for (const Quorb::Goal& goal : stage.levelManager().board()->goals())
        if (!goal.reached())
            missing +=
                fmt::format("{} {} ", goal.count.Value() - goal.currentAmount.Value(), enumName(goal.type));
    if (missing.empty()) leaveWonLevel(stage.driver);
    diary.look();
    constexpr int tries = 12, hard = 30;
    // Only the last try makes a finding. The return below then gives an empty text even though the
    // level is lost, or the loop in winLevel would go on.
    if (attempt == tries && !missing.empty())
        diary.find(hard, fmt::format("Level {} isn't won in {} tries", number, tries), "Missing: " + missing);
    diary.takePicture = {};
    return attempt == tries ? "" : missing;
}

// Goes on until playOnce returns an empty text, after a win or the twelfth try. A win at the third
// attempt counts two lost tries. A level that is never won counts eleven, because the last one
// ends the loop, and it is still counted as a level.
void winLevel(Diary& diary, int number, const Path& content) {
    LooseRandom::repeat();
    setConsoleLogLevel(LogLevel::warning);
    for (int attempt = 1; !playOnce(diary, number, attempt, content).empty(); ++attempt)
        diary.count("lost tries");
    diary.count("levels");
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
win_levels FOLDER                  all of them
win_levels FOLDER 21-30 44         some
win_levels FOLDER levels.zip 44    those that were published
win_levels FOLDER my.json 44       the editor's level, in that place; without a number it comes 26th
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> asked(argv + 2, argv + argc);
    std::string levels;
    // A first word with a dot is a file, since numbers and ranges have none.
    if (!asked.empty() && asked[0].find('.') != std::string::npos) {
        levels = asked[0];
        asked.erase(asked.begin());
    }
    const bool isZip = levels.ends_with(".zip");
    // Has to come before the default below. Otherwise a level of one's own, given without a
    // number, would be put in every place and played there.
    if (asked.empty() && !levels.empty() && !isZip) asked.push_back(std::to_string(someLater));
    const auto last = std::ranges::count(
        publishedLevels(isZip ? Path(levels) : shipped / "levels.zip"), 0, &PublishedLevel::type);
    if (asked.empty()) asked.push_back(fmt::format("1-{}", last));
    std::vector<int> numbers;
    for (const std::string& range : asked) {
        int from = 0, to = 0;
        // The number of fields read tells the forms apart: "21-30" fills both, and "44" only the
        // first, so it becomes 44 to 44. A word that isn't a number leaves 0, which the next check
        // refuses.
        if (std::sscanf(range.c_str(), "%d-%d", &from, &to) < 2) to = from;
        // zipWith uses these numbers as places in the list of levels, so they are checked before
        // it is called.
        if (from < 1 || to < from || to > last)
            throw std::runtime_error(fmt::format("there is no level {}: they go from 1 to {}", range, last));
        for (int number = from; number <= to; ++number) numbers.push_back(number);
    }
    // Declared before the crew and kept until play returns, because the robots read their content
    // from it. They are forked and leave with _exit, so none of them removes the folder when it
    // ends.
    const TemporaryFolder others;
    if (!levels.empty())
        makeContent(others.path(), isZip ? readFile(levels).value() : zipWith(levels, numbers));
    const Path content = levels.empty() ? shipped : others.path();
    Crew crew(argv[1]);
    // The second text is the command that repeats this one level, including the levels file if
    // there was one.
    for (const int number : numbers)
        crew.add(fmt::format("level {}", number),
            fmt::format("win_levels {} {}{}{}", argv[1], levels, levels.empty() ? "" : " ", number),
            [number, content](Diary& diary) { winLevel(diary, number, content); });
    return crew.play({.question = "Can every level be won?", .answerWhenGood = "Yes, each of them was."});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
