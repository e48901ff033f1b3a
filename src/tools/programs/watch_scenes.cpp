// Is everything as it should be while a scene plays? Plays the story off screen, with everybody where the
// scenes before have left him, and says who jumps through the picture, stands on nothing, strikes somebody
// with his hammer, or speaks and works where nobody sees it, and what is built but not seen as a whole. After
// each scene it also looks at the resting island, where people work to pass the time.

#include "SceneLines.h"
#include "SceneWatch.h"

#include "Crew.h"
#include "OwnFolders.h"
#include "QuestTable.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "meta/IdleAnimations.h"
#include "meta/ToolReach.h"
#include "packs/Pack.h"
#include "render/Png.h"

#include <fmt/format.h>

#include <cstdio>
#include <map>
#include <set>
#include <span>

namespace {

struct Shape {
    const char* name;
    ScreenSettings screen;
};
constexpr Seconds atWork = 8;  // how long people pass the time after each scene
constexpr Shape shapes[] = {
    {"phone", {.width = 800, .height = 360}}, {"tablet", {.width = 512, .height = 384}}};

// The scenes to watch: those of a chapter's file, of a quest, or of a step.
class Part {
public:
    Part(const SceneLines& lines, std::string name) : m_lines(lines), m_name(std::move(name)) {}
    [[nodiscard]] bool has(const StoryScene& scene) const {
        return scene.name().starts_with(m_name) || m_lines.chapterOf(scene.name()) == m_name;
    }

private:
    const SceneLines& m_lines;
    std::string m_name;
};

// The order in which the player does quests that are open together. People stand in other places after
// each order.
struct Order {
    const char* name;
    bool takesLast, staysWithIt;
};
constexpr Order orders[] = {
    {"", false, true}, {", last quest first", true, true}, {", quests in turn", true, false}};

std::vector<StoryScene> inOrder(
    std::vector<StoryScene> chapter, const Order& order, const QuestTable& quests) {
    std::vector<StoryScene> played;
    const auto isOpen = [&](const StoryScene& scene) {
        const std::vector<int>& after = quests.find(scene.quest)->after;
        return std::ranges::none_of(chapter, [&](const StoryScene& other) {
            return other.quest == scene.quest ? other.step < scene.step
                                              : std::ranges::find(after, other.quest) != after.end();
        });
    };
    while (!chapter.empty()) {
        auto next = std::ranges::find_if(chapter, isOpen);
        for (auto scene = next; order.takesLast && scene != chapter.end(); ++scene)
            if (isOpen(*scene) &&
                (order.staysWithIt || played.empty() || scene->quest != played.back().quest))
                next = scene;
        played.push_back(std::move(*next));
        chapter.erase(next);
    }
    return played;
}

// The story up to the last scene of `part`. The chapters of `part` are played in the given order.
std::vector<StoryScene> storyUpTo(const Part& part, const Order& order, const QuestTable& quests) {
    std::map<int, std::vector<StoryScene>> chapters;
    for (StoryScene& scene : wholeStory())
        chapters[quests.find(scene.quest)->chapter()].push_back(std::move(scene));
    std::vector<StoryScene> story;
    const auto isWanted = [&](const StoryScene& scene) { return part.has(scene); };
    for (auto& [number, scenes] : chapters) {
        if (std::ranges::any_of(scenes, isWanted)) scenes = inOrder(std::move(scenes), order, quests);
        std::ranges::move(scenes, std::back_inserter(story));
    }
    story.erase(std::find_if(story.rbegin(), story.rend(), isWanted).base(), story.end());
    return story;
}

// Fills a folder with what the game ships, but with people who only do at rest what takes a tool, and hardly
// wait before they begin. So a few seconds show whom they would ever strike.
void makeContent(const Path& folder) {
    const std::string_view restless = "Assets/Bundles/BalanceIdleAnimations.json";
    const Path shipped = programFolder() / "content";
    for (const auto& file : std::filesystem::directory_iterator(shipped))
        if (file.path().filename() != "ballance.uab")
            std::filesystem::create_symlink(file.path(), folder / file.path().filename());
    const std::shared_ptr<Pack> tables = Pack::open(shipped / "ballance.uab");
    auto people = readRecord<AnimationsBalanceData>(*tables->text(restless), restless);
    people.FirstDelay = people.DelayBetween = 0;
    for (CharacterAnimationsConfigs& person : people.CharactersIdleAnimations)
        std::erase_if(
            person.AnimationsConfigs, [](const AnimationConfig& one) { return !takesATool(one.Animation); });
    PackWriter changed;
    for (const std::string_view key : tables->keys())
        if (key == restless)
            changed.add(std::string(key), "text", writeRecord(people));
        else
            changed.add(std::string(key), std::make_shared<PackedEntry>(tables->packed(key)));
    replaceFile(folder / "ballance.uab", changed.finish());
}

void watch(Diary& diary, const Shape& shape, const std::vector<StoryScene>& story, const Part& part,
    bool withPictures) {
    setConsoleLogLevel(LogLevel::error);
    const SceneLines lines;
    const QuestTable quests(contentFolder());
    const TemporaryFolder content;
    makeContent(content.path());
    GameStage stage(
        {.screen = shape.screen, .fetched = true, .wholeIsland = true, .content = content.path()});
    stage.driver.setFrame(ScenePlayer::frame);
    ScenePlayer player(stage);
    if (withPictures)
        diary.takePicture = [&](const Path& file) { replaceFile(file, writePng(stage.engine.picture())); };
    bool skipped = true;
    for (auto scene = story.begin(); scene != story.end(); ++scene) {
        if (!part.has(*scene)) {
            player.skip(*scene);
            skipped = true;
            continue;
        }
        if (std::exchange(skipped, false)) player.rest();
        const std::string name = scene->name();
        // The place in the story, by which the report is sorted.
        const int place = static_cast<int>(story.end() - scene);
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
        for (Seconds left = atWork; left > 0; left -= ScenePlayer::frame) {
            stage.driver.wait(ScenePlayer::frame);
            tell(watch.lookAtRest());
        }
        diary.count("scenes");
    }
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
watch_scenes FOLDER                        the whole story, on a long phone and on a tablet
watch_scenes FOLDER 9-2                    a chapter, as its file in content/scenes is called; 110040: a quest
watch_scenes FOLDER 110040-2 --pictures    a step of it, and a picture of each fault
watch_scenes FOLDER 9-2 --orders           also as somebody sees it who plays the quests in another order
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    const bool withPictures = std::erase(words, "--pictures") > 0,
               inAllOrders = std::erase(words, "--orders") > 0;
    const SceneLines lines;
    const QuestTable quests(contentFolder());
    std::set<std::string> parts;
    if (words.size() > 1)
        parts.insert(words[1]);
    else
        for (const StoryScene& scene : wholeStory()) parts.insert(lines.chapterOf(scene.name()));
    Crew crew(words[0]);
    for (const std::string& name : parts) {
        const Part part(lines, name);
        std::set<std::vector<std::string>> known;  // orders can be the same, where quests wait for each other
        for (const Order& order : std::span(orders).first(inAllOrders ? std::size(orders) : 1)) {
            const std::vector<StoryScene> story = storyUpTo(part, order, quests);
            if (story.empty()) throw std::runtime_error(fmt::format("there are no scenes '{}'", name));
            std::vector<std::string> steps;
            for (const StoryScene& scene : story) steps.push_back(scene.name());
            if (!known.insert(steps).second) continue;
            for (const Shape& shape : shapes)
                crew.add(fmt::format("{} {}{}", name, shape.name, order.name), "",
                    [=](Diary& diary) { watch(diary, shape, story, part, withPictures); });
        }
    }
    return crew.play({.question = "Is everything as it should be while a scene plays?",
        .answerWhenGood = "Yes, in all scenes.",
        .said = 1000});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
