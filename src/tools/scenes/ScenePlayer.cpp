#include "ScenePlayer.h"

#include "OwnFolders.h"
#include "meta/MetaGame.h"
#include "meta/PopupHolds.h"
#include "packs/Pack.h"
#include "quests/InventoryAction.h"
#include "quests/Quest.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "widgets/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <cstdio>

std::string StoryScene::name() const { return fmt::format("{}-{}", quest, step); }

std::vector<StoryScene> scenesOf(int quest, std::string_view document) {
    std::vector<StoryScene> scenes;
    for (SingleStepContentData& scene : readRecord<QuestContentData>(document, "scenes").QuestSteps)
        scenes.push_back({quest, static_cast<int>(scenes.size()) + 1, std::move(scene)});
    return scenes;
}

namespace {

// The number in a key; 0 if the key doesn't fit the pattern.
int numberIn(std::string_view key, const char* pattern) {
    int number = 0;
    return std::sscanf(std::string(key).c_str(), pattern, &number) == 1 ? number : 0;
}

std::shared_ptr<Pack> tables() { return Pack::open(programFolder() / "content/ballance.uab"); }

}  // namespace

std::vector<StoryScene> wholeStory() {
    std::vector<StoryScene> story;
    const std::shared_ptr<Pack> shipped = tables();
    for (const std::string_view key : shipped->keys())
        if (const int quest = numberIn(key, "Assets/Bundles/Quest/QuestData/Configs_%d.json"))
            std::ranges::move(scenesOf(quest, *shipped->text(key)), std::back_inserter(story));
    std::ranges::stable_sort(story, {}, &StoryScene::quest);  // the pack lists 1010010 before 910010
    return story;
}

ScenePlayer::ScenePlayer(GameStage& stage) : m_stage(stage) {
    const std::shared_ptr<Pack> shipped = tables();
    for (const std::string_view key : shipped->keys())
        if (numberIn(key, "Assets/Bundles/Quest/QuestData/json/%d.json"))
            for (const Quest& quest : readRecord<QuestsConfig>(*shipped->text(key), key).Quests)
                m_cameras[quest.Id] = quest.Camera;
}

void ScenePlayer::goWhere(int quest) {
    constexpr int leadsToTheSecondIsland = 610010;
    const int island = quest == leadsToTheSecondIsland ? 1 : QuestIDToIsland(quest);
    if (quest > 0 && island != m_stage.island().ActiveIsland()) m_stage.travelTo(island);
    // Levels 1 and 2 are won. Before the first win, the camera rests at another place.
    m_stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, 3);
    m_stage.game().whiteboard.PlayerName = "Mia";
    auto& services = *m_stage.game().feature<SceneServices>();  // they are new if the game has begun again
    services.inventory = InventoryAction::make;
    services.steps["Area6Tutorial"] = [this](auto arrived) {
        m_stage.engine.scene.tweens().call(
            0.5, [this, arrived] { m_stage.island().LoadSpecificIsland(2, arrived); });
    };
}

CinemaPlayer& ScenePlayer::begin(const StoryScene& scene) {
    goWhere(scene.quest);
    m_stage.island().camera()->ResetOrthographicSize();
    auto& player = m_stage.engine.scene.create("QuestPlayer").add<CinemaPlayer>();
    player.object().add<MetaGameUIVisibilityController>();
    player.Prepare({.Id = scene.quest}, scene.document);
    return player;
}

void ScenePlayer::answer() {
    for (const char* button : {"ButtonV", "ButtonOK", "TransparentButton"})
        if (m_stage.driver.pressable(button)) {
            if (auto* field = m_stage.engine.scene.get<KeyBoardPluginComponent>()) field->setText("Mia");
            return m_stage.driver.press(button);
        }
}

bool ScenePlayer::play(const StoryScene& scene) {
    constexpr int longest = 180;
    CinemaPlayer& player = begin(scene);
    bool over = false;
    player.OnCompete.connect([&] { over = true; });
    for (int second = 1; !over && second < longest; ++second) {
        for (Seconds left = 1; left > frame / 2; left -= frame) {
            m_stage.driver.wait(frame);
            if (EachFrame) EachFrame();
        }
        if (EachSecond) EachSecond(second);
        answer();
    }
    end(player, scene.quest);
    return over;
}

void ScenePlayer::skip(const StoryScene& scene) {
    CinemaPlayer& player = begin(scene);
    bool over = false;
    player.OnCompete.connect([&] { over = true; });
    player.OnSuperSkip();
    while (!over) {
        m_stage.driver.wait(frame);
        answer();
    }
    end(player, scene.quest);
}

void ScenePlayer::end(CinemaPlayer& player, int quest) {
    player.Kill();
    m_stage.driver.wait(0.1);
    m_last = quest;
}

void ScenePlayer::rest() {
    m_stage.island().CameraCharacter = [this] { return m_cameras[m_last]; };
    m_stage.island().glideBack();
    m_stage.driver.wait(3);
}
