// Plays a scene of the story off screen, for whoever writes it or works on how it looks: a picture of each line, and of what
// happens between them.
//
//     scene_pictures FOLDER 110030 1 2400x1080      the first step of that quest
//     scene_pictures FOLDER file.json 1 1440x1080   a document that isn't part of the game yet

#include "../game/GameStage.h"
#include "content/AssetManager.h"
#include "meta/PopupHolds.h"
#include "quests/InventoryAction.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "ui/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <cstdio>

namespace {

QuestContentData documentOf(GameStage& stage, const std::string& quest) {
    const bool file = quest.ends_with(".json");
    const std::string text = file ? std::string(textOf(readFileOrThrow(quest).value_or(Bytes())))
                                  : stage.game().assetManager.LoadFallbackBalanceAsset(
                                        fmt::format("Assets/Bundles/Quest/QuestData/Configs_{}.json", quest));
    return readRecord<QuestContentData>(text, quest);
}

// The island as it is when this step comes.
void mendWhatCameBefore(GameStage& stage, int quest, int step) {
    const std::shared_ptr<Pack> shipped = Pack::open(Path(PROGRAM_FOLDER) / "content/ballance.uab");
    for (const std::string_view key : shipped->keys()) {
        int other = 0;
        if (std::sscanf(std::string(key).c_str(), "Assets/Bundles/Quest/QuestData/Configs_%d.json", &other) !=
                1 ||
            other > quest)
            continue;
        QuestContentData scenes = readRecord<QuestContentData>(*shipped->text(key), key);
        if (other == quest) scenes.QuestSteps.resize(static_cast<std::size_t>(step) - 1);
        for (const SingleStepContentData& scene : scenes.QuestSteps)
            for (const AnimationActionConfig& mended : scene.AnimationConfigs)
                stage.game().whiteboard.SetKeyValue(mended.MetagameItemId + "_State", mended.State);
    }
}

// What a player would press now; none while there is only something to look at.
const char* answer(const GameStage& stage) {
    for (const char* button : {"ButtonV", "ButtonOK", "TransparentButton"})
        if (stage.shown(button)) return button;
    return nullptr;
}

}  // namespace

int main(int argc, char** argv) {
    int width = 0, height = 0;
    const int step = argc == 5 ? std::atoi(argv[3]) : 0;
    if (step < 1 || std::sscanf(argv[4], "%dx%d", &width, &height) != 2)
        return std::puts("usage: scene_pictures FOLDER QUEST|FILE STEP WIDTHxHEIGHT"), 2;
    GameStage stage({.pictures = argv[1], .screen = {.width = width, .height = height}, .wholeIsland = true});
    QuestContentData document = documentOf(stage, argv[2]);
    if (static_cast<std::size_t>(step) > document.QuestSteps.size())
        return std::puts("it has no such step"), 2;

    if (std::atoi(argv[2]) > 610010) stage.travelTo(2);
    if (const int quest = std::atoi(argv[2]); quest > 0) mendWhatCameBefore(stage, quest, step);
    stage.game().whiteboard.PlayerName = "Mia";
    stage.game().feature<SceneServices>()->inventory = InventoryAction::make;
    auto& player = stage.engine.scene.create("QuestPlayer").add<CinemaPlayer>();
    player.object().add<MetaGameUIVisibilityController>();
    player.Prepare(
        {.Id = std::atoi(argv[2])}, std::move(document.QuestSteps[static_cast<std::size_t>(step) - 1]));
    bool over = false;
    player.OnCompete.connect([&] { over = true; });
    for (Seconds played = 0; !over && played < 180; played += 1) {
        stage.driver.wait(1);
        stage.driver.picture(fmt::format("{:.0f} s", played + 1));
        if (const char* button = answer(stage)) {
            if (auto* field = stage.engine.scene.get<KeyBoardPluginComponent>()) field->setText("Mia");
            stage.driver.press(button);
        }
    }
    std::puts(over ? "over" : "still going on after three minutes");
    return over ? 0 : 1;
}
