// Is everything as it should be while a scene plays? Plays the story off screen, with everybody where the scenes before have left
// him, and says who jumps through the picture, stands on nothing, or speaks and works where nobody sees it.

#include "programs/SceneLines.h"
#include "programs/SceneWatch.h"

#include "Crew.h"
#include "OwnFolders.h"
#include "QuestTable.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "render/Png.h"

#include <fmt/format.h>

#include <cstdio>
#include <set>

namespace {

struct Shape {
    const char* name;
    ScreenSettings screen;
};
constexpr Shape shapes[] = {
    {"phone", {.width = 2400, .height = 1080}}, {"tablet", {.width = 1024, .height = 768}}};

void watch(Diary& diary, const Shape& shape, const std::string& which, bool withPictures) {
    setConsoleLogLevel(LogLevel::error);
    const SceneLines lines;
    const QuestTable quests(contentFolder());
    GameStage stage({.screen = shape.screen, .fetched = true, .wholeIsland = true});
    stage.driver.setFrame(ScenePlayer::frame);
    ScenePlayer player(stage);
    if (withPictures)
        diary.takePicture = [&](const Path& file) { replaceFile(file, writePng(stage.engine.picture())); };
    const std::vector<StoryScene> story = wholeStory();
    const auto isWanted = [&](const StoryScene& scene) {
        return scene.name().starts_with(which) || lines.chapterOf(scene.name()) == which;
    };
    const auto first = std::ranges::find_if(story, isWanted);
    std::for_each(story.begin(), first, [&](const StoryScene& scene) { player.skip(scene); });
    player.rest();
    for (auto scene = first; scene != story.end() && isWanted(*scene); ++scene) {
        const std::string name = scene->name();
        const int place = static_cast<int>(story.end() - scene);  // the report has them in their order
        diary.press(name);
        SceneWatch watch(stage, *scene);
        const auto tell = [&](const std::vector<SceneFault>& faults) {
            for (const SceneFault& fault : faults) {
                const SceneLines::Line line = lines.after(name, watch.said(), fault.who);
                if (fault.what != SceneFault::What::speaksUnseen || !line.ofAnotherPlace)
                    diary.find(place, name + " " + fault.text(), fault.where + "; " + line.place);
            }
        };
        player.EachFrame = [&] { tell(watch.look()); };
        if (!player.play(*scene)) diary.find(place, name + " still goes on after three minutes");
        player.rest();
        const QuestRow& quest = *quests.find(scene->quest);
        tell(watch.lookAfterwards(quest.camera.empty() ? quest.item : quest.camera));
        diary.count("scenes");
    }
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
watch_scenes FOLDER                        the whole story, on a long phone and on a tablet
watch_scenes FOLDER 9-2                    a chapter, as its file in content/scenes is called; 110040: a quest
watch_scenes FOLDER 110040-2 --pictures    a step of it, and a picture of each fault
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    const bool withPictures = std::erase(words, "--pictures") > 0;
    std::set<std::string> parts;
    if (words.size() > 1)
        parts.insert(words[1]);
    else
        for (const SceneLines lines; const StoryScene& scene : wholeStory())
            parts.insert(lines.chapterOf(scene.name()));
    Crew crew(words[0]);
    for (const std::string& part : parts)
        for (const Shape& shape : shapes)
            crew.add(fmt::format("{} {}", part, shape.name), "",
                [&](Diary& diary) { watch(diary, shape, part, withPictures); });
    return crew.play({.question = "Is everything as it should be while a scene plays?",
        .answerWhenGood = "Yes, in all scenes.",
        .said = 1000});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
