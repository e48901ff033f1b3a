// Plays scenes of the story off screen, for whoever writes them or works on how they look: a picture of each line, and of what
// happens between them, and how the island rests afterwards.

#include "game/GameStage.h"

#include "OwnFolders.h"
#include "base/Usage.h"
#include "content/AssetManager.h"
#include "data/Bytes.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "meta/PopupHolds.h"
#include "packs/Pack.h"
#include "quests/InventoryAction.h"
#include "quests/Quest.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "ui/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

struct PlayedScene {
    int quest, step;
    SingleStepContentData document;
};

void add(std::vector<PlayedScene>& scenes, int quest, std::string_view text) {
    int step = 0;
    for (SingleStepContentData& scene : readRecord<QuestContentData>(text, "scenes").QuestSteps)
        scenes.push_back({quest, ++step, std::move(scene)});
}

std::vector<PlayedScene> allScenes() {
    std::vector<PlayedScene> scenes;
    const std::shared_ptr<Pack> shipped = Pack::open(programFolder() / "content/ballance.uab");
    for (const std::string_view key : shipped->keys()) {
        int quest = 0;
        if (std::sscanf(std::string(key).c_str(), "Assets/Bundles/Quest/QuestData/Configs_%d.json", &quest) ==
            1)
            add(scenes, quest, *shipped->text(key));
    }
    std::ranges::stable_sort(scenes, {}, &PlayedScene::quest);  // keys have 1010010 before 910010
    return scenes;
}

// What a player would press now; none while there is only something to look at.
const char* answer(const GameStage& stage) {
    for (const char* button : {"ButtonV", "ButtonOK", "TransparentButton"})
        if (stage.driver.pressable(button)) return button;
    return nullptr;
}

void goWhere(GameStage& stage, int quest) {
    constexpr int leadsToTheSecondIsland = 610010;
    const int island = quest == leadsToTheSecondIsland ? 1 : QuestIDToIsland(quest);
    if (quest > 0 && island != stage.island().ActiveIsland()) stage.travelTo(island);
}

bool play(GameStage& stage, PlayedScene scene) {
    stage.island().camera()->ResetOrthographicSize();
    auto& player = stage.engine.scene.create("QuestPlayer").add<CinemaPlayer>();
    player.object().add<MetaGameUIVisibilityController>();
    player.Prepare({.Id = scene.quest}, std::move(scene.document));
    bool over = false;
    player.OnCompete.connect([&] { over = true; });
    for (int played = 1; !over && played < 180; ++played) {
        stage.driver.wait(1);
        stage.driver.picture(fmt::format("{}-{} {} s", scene.quest, scene.step, played));
        if (const char* button = answer(stage)) {
            if (auto* field = stage.engine.scene.get<KeyBoardPluginComponent>()) field->setText("Mia");
            stage.driver.press(button);
        }
    }
    player.Kill();
    stage.driver.wait(0.1);
    stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, 3);  // before the first one is won it rests elsewhere
    stage.island().glideBack();
    stage.driver.wait(3);
    stage.driver.picture(fmt::format("{}-{} at rest", scene.quest, scene.step));
    fmt::print("{}-{}: {}\n", scene.quest, scene.step, over ? "over" : "still going on after three minutes");
    return over;
}

}  // namespace

constexpr Usage usage{.leastWords = 3, .ways = R"(
scene_pictures FOLDER 110030 2400x1080        that quest's; of 11, all of a chapter's, one after the other
scene_pictures FOLDER 110040:2 2400x1080      its second step alone
scene_pictures FOLDER file.json 1440x1080     documents that aren't part of the game yet
scene_pictures FOLDER 110030 2400x1080 15     in German: numbers as in SupportedLanguage.json
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    int width = 0, height = 0;
    if (std::sscanf(argv[3], "%dx%d", &width, &height) != 2) return usage.refuse();
    const TemporaryFolder player;
    if (argc == 5) {
        ByteWriter language;
        language.i32(std::atoi(argv[4]));
        replaceFile(player / "language.dat", language.written());
    }
    GameStage stage({.pictures = argv[1],
        .screen = {.width = width, .height = height},
        .fetched = true,
        .wholeIsland = true,
        .player = player.path()});
    stage.game().whiteboard.PlayerName = "Mia";
    stage.game().feature<SceneServices>()->inventory = InventoryAction::make;

    const std::string which = argv[2];
    std::vector<PlayedScene> scenes;
    if (which.ends_with(".json")) {
        add(scenes, 0, textOf(readFileOrThrow(which).value_or(Bytes())));
    } else {
        // The island is as it is when the first of them comes.
        std::vector<AnimationActionConfig> mended;
        for (PlayedScene& scene : allScenes())
            if (fmt::format("{}:{}", scene.quest, scene.step).starts_with(which))
                scenes.push_back(std::move(scene));
            else if (scenes.empty())
                std::ranges::copy(scene.document.AnimationConfigs, std::back_inserter(mended));
        if (scenes.empty()) {
            std::puts("there are no such scenes");
            return 2;
        }
        goWhere(stage, scenes.front().quest);
        for (const AnimationActionConfig& thing : mended)
            stage.game().whiteboard.SetKeyValue(MetagameItem::stateKey(thing.MetagameItemId), thing.State);
        stage.game().feature<SceneServices>()->steps["Area6Tutorial"] = [&](auto arrived) {
            stage.engine.scene.tweens().call(
                0.5, [&stage, arrived] { stage.island().LoadSpecificIsland(2, arrived); });
        };
    }
    int stuck = 0;
    for (PlayedScene& scene : scenes) {
        goWhere(stage, scene.quest);
        stuck += !play(stage, std::move(scene));
    }
    return stuck;
}
