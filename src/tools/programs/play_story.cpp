// Does the whole story play through? Robots play it from the first start to its end, as many at once as there
// are cores, each on another screen and by other presses.

#include "GameStage.h"

#include "Crew.h"
#include "QALevelAutoTesting.h"
#include "QAQuestAutoTesting.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "quests/QuestsManager.h"
#include "render/Png.h"
#include "ui/Presses.h"

#include <cstdio>

namespace {

constexpr ScreenSettings screens[] = {
    {.width = 800, .height = 360}, {.width = 640, .height = 360}, {.width = 640, .height = 480}};

void playStory(Diary& diary, int number, const MailSettings& mail) {
    constexpr Seconds longestWithoutQuest = 1800;
    LooseRandom::repeat();
    setConsoleLogLevel(LogLevel::warning);
    GameStage stage({.screen = screens[number % std::size(screens)],
        .firstScreen = true,
        .agreed = false,
        .lessons = true,
        .story = true});
    stage.driver.setFrame(1.0 / 15);
    diary.takePicture = [&](const Path& file) { replaceFile(file, writePng(stage.engine.picture())); };

    SceneObject& object = stage.engine.scene.create("QA");
    object.surviveReload();
    auto& robot = object.add<QAQuestAutoTesting>();
    robot.seed(static_cast<std::uint32_t>(number));
    robot.mail = mail;
    const Clock& clock = stage.engine.clock;
    const auto note = [&](const std::string& what) {
        diary.press(fmt::format("{:.0f} s: {}", clock.game(), what));
    };
    robot.OnPress.connect([&](const SceneObject& pressed) { note(pressed.path()); });
    object.add<QALevelAutoTesting>().OnAct.connect(note);

    Seconds lastStep = 0;
    robot.OnStep.connect([&](int id, int step) {
        lastStep = clock.game();
        diary.count("steps of quests");
        note(fmt::format("quest {}, step {} is done", id, step));
    });
    bool stuck = false;
    robot.OnStandsStill.connect([&](const std::string&) { stuck = true; });
    while (!stage.game().feature<QuestsManager>()->NoMoreQuests()) {
        stage.driver.wait(1);
        diary.look();
        if (std::exchange(stuck, false)) diary.find(70, "A quest's scene doesn't go on");
        if (clock.game() - lastStep < longestWithoutQuest) continue;
        diary.find(
            90, "The story doesn't go on", fmt::format("For {} s no quest has got on.", longestWithoutQuest));
        return;
    }
    diary.count("stories played through");
    diary.count("levels won", stage.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL) - 1);
    stage.driver.wait(30);  // for the last report
}

}  // namespace

constexpr Usage usage{.leastWords = 1, .ways = R"(
play_story FOLDER                     one for each core
play_story FOLDER 3                   the third one alone
play_story FOLDER 1-20 mail.json      twenty, whose reports go out by mail (see MailSettings in ReportMail.h)
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int from = 1, to = Crew::cores();
    if (argc > 2 && std::sscanf(argv[2], "%d-%d", &from, &to) == 1) to = from;
    MailSettings mail;
    if (argc > 3)
        mail = readRecord<MailSettings>(readTextFile(argv[3]).value(), argv[3], {.knownOnly = true});
    Crew crew(argv[1]);
    for (int number = from; number <= to; ++number)
        crew.add(fmt::format("robot {}", number), fmt::format("play_story {} {}", argv[1], number),
            [number, &mail](Diary& diary) { playStory(diary, number, mail); });
    return crew.play({.question = "Does the whole story play through?",
        .answerWhenGood = "Yes, each robot has come to its end."});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
