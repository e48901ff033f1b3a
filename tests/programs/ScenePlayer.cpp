/*
 * Reads the story's scenes out of quest documents and plays them on a game stage, pressing the
 * buttons that come up. Both play() and skip() start with begin(), which travels to the scene's
 * island and prepares a player, and finish with end(), which kills it. After a quest's last scene
 * end() keeps the quest's camera in m_camera, and rest() lets the view glide there.
 */
#include "programs/ScenePlayer.h"

#include "OwnFolders.h"
#include "meta/MetaGame.h"
#include "meta/PopupHolds.h"
#include "packs/Pack.h"
#include "quests/InventoryAction.h"
#include "quests/Quest.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "ui/KeyBoardPluginComponent.h"

#include <fmt/format.h>

#include <cstdio>

std::string StoryScene::name() const { return fmt::format("{}-{}", quest, step); }

std::vector<StoryScene> scenesOf(int quest, std::string_view document) {
    std::vector<StoryScene> scenes;
    for (SingleStepContentData& scene : readRecord<QuestContentData>(document, "scenes").QuestSteps)
        scenes.push_back({quest, static_cast<int>(scenes.size()) + 1, std::move(scene)});
    return scenes;
}

std::vector<StoryScene> wholeStory() {
    std::vector<StoryScene> story;
    const std::shared_ptr<Pack> shipped = Pack::open(programFolder() / "content/ballance.uab");
    for (const std::string_view key : shipped->keys()) {
        int quest = 0;
        // Other files in the pack give no number here and are passed over.
        if (std::sscanf(std::string(key).c_str(), "Assets/Bundles/Quest/QuestData/Configs_%d.json", &quest) !=
            1)
            continue;
        for (StoryScene& scene : scenesOf(quest, *shipped->text(key))) story.push_back(std::move(scene));
    }
    // A stable sort keeps the steps of each quest in their order.
    std::ranges::stable_sort(story, {}, &StoryScene::quest);  // keys have 1010010 before 910010
    return story;
}

ScenePlayer::ScenePlayer(GameStage& stage) : m_stage(stage), m_quests(contentFolder()) {}

void ScenePlayer::goWhere(int quest) {
    // This quest is played on island 1 whatever QuestIDToIsland says of it.
    constexpr int leadsToTheSecondIsland = 610010;
    const int island = quest == leadsToTheSecondIsland ? 1 : QuestIDToIsland(quest);
    if (quest > 0 && island != m_stage.island().ActiveIsland()) m_stage.travelTo(island);
    m_stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, 3);  // before the first one is won it rests elsewhere
    m_stage.game().whiteboard.PlayerName = "Mia";
    auto& services = *m_stage.game().feature<SceneServices>();  // the game may have begun again
    services.inventory = InventoryAction::make;
    // Loads island 2 after half a second and passes `arrived` on. The step keeps `this`, so the
    // ScenePlayer must live as long as the step can run.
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

// Presses one button at most, the first of these that can be pressed. A name is typed before that,
// so that the field is filled when it is confirmed.
void ScenePlayer::answer() {
    for (const char* button : {"ButtonV", "ButtonOK", "TransparentButton"})
        if (m_stage.driver.pressable(button)) {
            if (auto* field = m_stage.engine.scene.get<KeyBoardPluginComponent>()) field->setText("Mia");
            return m_stage.driver.press(button);
        }
}

// Returns false if the scene isn't over after 179 seconds of the game. The handler refers to the
// local `over`, so the player is killed before this returns.
bool ScenePlayer::play(const StoryScene& scene) {
    constexpr int longest = 180;
    CinemaPlayer& player = begin(scene);
    bool over = false;
    player.OnCompete.connect([&] { over = true; });
    for (int second = 1; !over && second < longest; ++second) {
        // Half a frame absorbs rounding: at a frame of 0.1, ten steps may leave a tiny rest above
        // zero, which must not add an eleventh.
        for (Seconds left = 1; left > frame / 2; left -= frame) {
            m_stage.driver.wait(frame);
            if (EachFrame) EachFrame();
        }
        if (EachSecond) EachSecond(second);
        answer();
    }
    end(player, scene);
    return over;
}

void ScenePlayer::skip(const StoryScene& scene) {
    CinemaPlayer& player = begin(scene);
    bool over = false;
    // Connected before the skip, which may complete the scene at once.
    player.OnCompete.connect([&] { over = true; });
    player.OnSuperSkip();
    while (!over) {
        m_stage.driver.wait(frame);
        answer();
    }
    end(player, scene);
}

void ScenePlayer::end(CinemaPlayer& player, const StoryScene& scene) {
    player.Kill();
    m_stage.driver.wait(0.1);
    const QuestRow* quest = m_quests.find(scene.quest);
    // With three stars, only step 3 or later sets the camera. An unknown quest leaves it as it
    // was.
    if (quest && scene.step >= std::ssize(quest->stars)) m_camera = quest->camera;
}

void ScenePlayer::rest() {
    // m_camera is read whenever the island asks, so a later quest's camera counts without setting
    // this again.
    m_stage.island().CameraCharacter = [this] { return m_camera; };
    m_stage.island().glideBack();
    m_stage.driver.wait(3);
}
