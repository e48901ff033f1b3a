// Plays scenes of the story off screen, for whoever writes them or works on how they look: a picture of each
// line, and of what happens between them, and how the island rests afterwards.

#include "ScenePlayer.h"

#include "base/Usage.h"
#include "data/Bytes.h"
#include "widgets/TextLanguage.h"

#include <fmt/format.h>

#include <cstdio>

constexpr Usage usage{.leastWords = 3, .ways = R"(
scene_pictures FOLDER 110030 2400x1080        that quest's; of 110, all of chapter 1-1's, one after the other
scene_pictures FOLDER 110040:2 2400x1080      its second step alone
scene_pictures FOLDER file.json 1440x1080     documents that aren't part of the game yet
scene_pictures FOLDER 110030 2400x1080 15     in German: numbers as in SupportedLanguage.json
scene_pictures --film FOLDER 110030 2400x1080    five pictures a second: how people move
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    const bool film = std::erase(words, "--film") > 0;
    int width = 0, height = 0;
    if (words.size() < 3 || std::sscanf(words[2].c_str(), "%dx%d", &width, &height) != 2 ||
        (words.size() > 3 && !textLanguage(std::atoi(words[3].c_str()))))
        return usage.refuse();
    const TemporaryFolder player;
    if (words.size() > 3) {
        ByteWriter language;
        language.i32(std::atoi(words[3].c_str()));
        replaceFile(player / "language.dat", language.written());
    }
    GameStage stage({.pictures = words[0],
        .screen = {.width = width, .height = height},
        .fetched = true,
        .wholeIsland = true,
        .player = player.path()});
    ScenePlayer scenes(stage);

    const std::string& which = words[1];
    std::vector<StoryScene> wanted;
    if (which.ends_with(".json"))
        wanted = scenesOf(0, textOf(readFileOrThrow(which).value_or(Bytes())));
    else
        for (StoryScene& scene : wholeStory())
            if (fmt::format("{}:{}", scene.quest, scene.step).starts_with(which))
                wanted.push_back(std::move(scene));
            else if (wanted.empty())  // scenes before the first wanted one prepare the island for it
                scenes.skip(scene);
    if (wanted.empty()) {
        std::puts("there are no such scenes");
        return 2;
    }
    int stuck = 0;
    for (const StoryScene& scene : wanted) {
        const auto picture = [&](double second) {
            stage.driver.picture(fmt::format("{} {} s", scene.name(), second));
        };
        int frames = 0;
        if (film)
            scenes.EachFrame = [&] {
                if (++frames % 6 == 0) picture(frames / 6 / 5.0);
            };
        else
            scenes.EachSecond = picture;
        const bool over = scenes.play(scene);
        scenes.rest();
        stage.driver.picture(scene.name() + " at rest");
        fmt::print("{}: {}\n", scene.name(), over ? "over" : "still going on after three minutes");
        stuck += !over;
    }
    return stuck;
}
