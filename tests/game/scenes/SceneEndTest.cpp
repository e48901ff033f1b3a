/*
 * Plays the quest scenes of each area on an island stage and checks that they end, however the
 * player behaves. scenesOf reads the scenes, and eachScene plays them one after another with
 * callbacks for the start, for each turn of the player and for checks afterwards. Two tests go
 * through the scenes themselves: one plays nothing, and the other plays each scene twice. The
 * scenes of one test share a stage, so each begins with the whiteboard and the island that the one
 * before has left. ScenesEndAnyhow does the same with packs taken away.
 */
#include "game/scenes/SceneStage.h"

#include "base/Random.h"

#include "OwnFolders.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "packs/Pack.h"
#include "quests/Quest.h"
#include "render/Camera.h"
#include "render/Visuals.h"
#include "scenes/SceneServices.h"
#include "support/ExpectLog.h"
#include "text/Text.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/WorldToCameraPositon.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

// Nothing is saved while a scene plays, so one that hangs costs the player everything that he does
// afterwards. Every scene that ships is played here, and one that holds each kind of node.

namespace {

// The Connections form one chain, in which the In of each entry is the Out of the next: 19, 8, 4,
// 5, 2, 6, 7, 9, 9, 21, 22, 10 and 8 again, with index 1. Types 17 and 18 are not in it: the split
// screen leads to 17 from the second entry of its ConnectionsOutData, and the popup to 18 from its
// first.
constexpr std::string_view everyKindOfNode = R"({"QuestSteps": [{
  "CameraConfigs": [{"MetagameItemId": "Hut", "Speed": 1}],
  "TimerDelayConfigs": [0.5],
  "AnimationConfigs": [{"MetagameItemId": "Well", "State": 1}],
  "DialogBubbleConfigs": [{"Character": "Pip", "Text": "Hello!", "TimeoutInSec": 2}],
  "DialogSplitScreenConfigs": [{"Character1": "Derov", "Character2": "Otto", "FirstCharTalking": [true, false],
      "Text": ["One", "Two"], "Emotion": ["Calm", "Cross"], "Emotion2": ["Sly", "Sad"],
      "ConnectionsOutData": [{}, {"TypeIndexPairs": [{"TypeIdx": 17, "Index": 0}]}]}],
  "DialogPopupConfigs": [{"Character": "Pip", "Texts": ["One", "Two", "Three"], "Emotions": ["Happy", "Calm", "Sad"],
      "ConnectionsOutData": [{"TypeIndexPairs": [{"TypeIdx": 18, "Index": 0}]}]}],
  "SkinSelectionConfigs": [{"MetagameItemId": "Hut", "TargetState": 1}],
  "CharacterAnimationConfig": [
      {"Position": [{"x": 14, "z": 0}, {"x": 17, "z": -3}], "Rotation": [0, 90], "Active": [true, true], "CharacterName": "Pip",
       "AnimationToPlay": "Walk"},
      {"Position": [{"x": 14, "z": 0}, {}], "Rotation": [0, 0], "Active": [false, false], "CharacterName": "Derov",
       "AnimationToPlay": "Wave", "AnimationRepeatCount": 3}],
  "TechnicalNodesConfigs": ["UserNamePopup", "TornPage", "SomeTimeLater", "music scene-tender"],
  "CharacterDestroyConfigs": ["Pip"],
  "InventoryConfigs": [{"ItemName": "Shovel", "Added": true}],
  "CameraCharacterConfigs": [{"CharacterName": "Derov", "Speed": 1}],
  "PropsAnimationConfig": [{"MetagameItemId": "Bench", "State": 1, "Position": {"x": 10, "y": 0, "z": 0}}],
  "NewQuestNotificationConfig": [{"NewQuestID": 110020}],
  "CameraJumpConfigs": [{"x": 14, "y": 0}],
  "RaisingIslandNodeConfigs": [{"Name": "Lookout"}],
  "LocalizedBlackScreenTextConfigs": ["Later"],
  "VisualSoundEffectsConfigs": [{"Name": "CRASH!"}],
  "Connections": [
      {"TypeIndexOut": 19, "IndexOut": 0, "TypeIndexIn": 8, "IndexIn": 0}, {"TypeIndexOut": 8, "IndexOut": 0, "TypeIndexIn": 4, "IndexIn": 0},
      {"TypeIndexOut": 4, "IndexOut": 0, "TypeIndexIn": 5, "IndexIn": 0}, {"TypeIndexOut": 5, "IndexOut": 0, "TypeIndexIn": 2, "IndexIn": 0},
      {"TypeIndexOut": 2, "IndexOut": 0, "TypeIndexIn": 6, "IndexIn": 0}, {"TypeIndexOut": 6, "IndexOut": 0, "TypeIndexIn": 7, "IndexIn": 0},
      {"TypeIndexOut": 7, "IndexOut": 0, "TypeIndexIn": 9, "IndexIn": 0}, {"TypeIndexOut": 9, "IndexOut": 0, "TypeIndexIn": 9, "IndexIn": 1},
      {"TypeIndexOut": 9, "IndexOut": 1, "TypeIndexIn": 21, "IndexIn": 0}, {"TypeIndexOut": 21, "IndexOut": 0, "TypeIndexIn": 22, "IndexIn": 0},
      {"TypeIndexOut": 22, "IndexOut": 0, "TypeIndexIn": 10, "IndexIn": 0}, {"TypeIndexOut": 10, "IndexOut": 0, "TypeIndexIn": 8, "IndexIn": 1}]
}]})";

constexpr int leadsToTheSecondIsland = 610010;  // this quest ends on another island than it begins on

// One step of a quest, played as a scene of its own. The name serves only to tell in a failure
// which scene it was.
struct PlayedScene {
    std::string name;
    SingleStepContentData document;
    int quest = 110010;
};

std::vector<PlayedScene> scenesOf(int area) {
    std::vector<PlayedScene> scenes;
    const auto add = [&](int quest, std::string_view text) {
        // The number in the name counts through the whole area, not through the quest. If the
        // first quest has three steps, the next quest begins with scene 3.
        for (auto& step : readRecord<QuestContentData>(text, "a scene").QuestSteps)
            scenes.push_back({fmt::format("{}, scene {}", quest, scenes.size()), std::move(step), quest});
    };
    const auto wanted = [&](int quest) { return QuestIDToArea(quest) == area; };
    // The scene made up above passes for one of quest 110010, so only that quest's area plays it,
    // and plays it first.
    if (wanted(110010)) add(110010, everyKindOfNode);
    constexpr std::string_view start = "Assets/Bundles/Quest/QuestData/Configs_";
    const std::shared_ptr<Pack> shipped = Pack::open(programFolder() / "content/ballance.uab");
    for (const std::string_view key : shipped->keys())
        if (key.starts_with(start))
            if (const auto quest = numberFrom<int>(key.substr(start.size(), key.find('.') - start.size()));
                quest && wanted(*quest))
                add(*quest, *shipped->text(key));
    return scenes;
}

// Scenes take long, so each area is a test of its own.
class ScenesEnd : public testing::TestWithParam<int>, protected SceneStage {
protected:
    explicit ScenesEnd(const GameStageOptions& options = {.fetched = true, .wholeIsland = true})
        : SceneStage(options) {
        set(WhiteboardPredefinedId::CURRENT_LEVEL, 2);  // levels that scenes play are won
    }

    // The island on which a scene begins. For the one quest that changes islands, its number alone
    // would not tell that.
    static int islandOf(const PlayedScene& scene) {
        return scene.quest == leadsToTheSecondIsland ? 1 : QuestIDToIsland(scene.quest);
    }
    void goWhere(const PlayedScene& scene) {
        if (const int where = islandOf(scene); where != island().ActiveIsland()) travelTo(where);
    }
    // `atFirst` runs once, one frame after the start and only if the scene still plays. `somebody`
    // is the player's turn, every 0.4 s. `afterwards` runs when the scene is gone, even if it had
    // to be killed. Failures don't stop the loop, so one run reports all scenes that hang.
    void eachScene(
        const std::function<void(CinemaPlayer&)>& atFirst, const std::function<void()>& somebody,
        const std::function<void(const PlayedScene&)>& afterwards = [](const PlayedScene&) {}) {
        std::vector<PlayedScene> scenes = scenesOf(GetParam());
        EXPECT_FALSE(scenes.empty());
        for (PlayedScene& scene : scenes) {
            // Once packs are taken away no other island can be counted on to load, so scenes that
            // begin elsewhere are left out.
            if (!m_mayTravel && islandOf(scene) != island().ActiveIsland()) continue;
            goWhere(scene);
            // The story goes on on the second island, which the map takes a while to reach.
            game().feature<SceneServices>()->steps["Area6Tutorial"] = [this](auto arrived) {
                engine.scene.tweens().call(0.5, [this, arrived] { island().LoadSpecificIsland(2, arrived); });
            };
            // The document is moved into the player. From here on, and so in `afterwards`, only
            // the name and the quest of `scene` may be used.
            CinemaPlayer& player = play(std::move(scene.document), {.Id = scene.quest});
            wait(0.05);
            if (!over()) atFirst(player);
            watch(somebody);
            EXPECT_TRUE(over()) << scene.name;
            // The handler in SceneStage::play kills the player when the scene completes, so
            // `player` may be touched only while over() is false. A scene that hangs is killed
            // here, or its leftovers would disturb the next one.
            if (!over()) {
                for (const auto& shown : player.object().children())
                    ADD_FAILURE() << shown->name() << " is still there";
                player.Kill();
            }
            wait(0.1);
            EXPECT_EQ(engine.scene.find("QuestPlayer"), nullptr);
            afterwards(scene);
        }
    }
    // Answers a question to the player, or goes on to the next line.
    void answer() {
        // The name has to be there before ButtonOK is pressed below. A field that already has text
        // is left alone.
        if (auto* field = engine.scene.get<KeyBoardPluginComponent>(); field && field->text().empty())
            field->setText("Mia");
        // Presses one button at most. The buttons of a question are tried before
        // TransparentButton, which goes on to the next line.
        for (const char* button : {"ButtonV", "ButtonOK", "TransparentButton"})
            if (driver.pressable(button)) return driver.press(button);
    }
    // Where a place is seen: from (0, 0) at the screen's lower left corner to (1, 1) at its upper right one.
    glm::vec2 onScreen(const glm::vec3& place) {
        const Camera& viewer = *engine.scene.find(MAIN_CAMERA_NAME)->get<Camera>();
        // Nothing is clamped: a place left of the picture has a negative x, and one above it has a
        // y over 1. PlayedToTheirEnd needs these values to see how far outside somebody is.
        return glm::vec2(viewer.worldToScreen(place)) / glm::vec2(engine.scene.shared<Visuals>().screen);
    }
    // The place on the screen of the speaker's head, beside which three dots hang. None if nobody
    // speaks, or the speaker isn't on the island.
    std::optional<glm::vec2> speakersPlace() {
        const SceneObject* dots = driver.find("CanvasBubleV2(Clone)");
        const auto* place = dots ? dots->getBelow<WorldToCameraPositon>() : nullptr;
        return place ? std::optional(onScreen(place->WorldPosTarget)) : std::nullopt;
    }
    static void nothing(CinemaPlayer&) {}
    bool m_mayTravel = true;
};
// Range leaves out its end, so the + 1 brings in the last area.
INSTANTIATE_TEST_SUITE_P(Area, ScenesEnd, testing::Range(1, lastArea + 1));

// All things that scenes change must exist. An area's evening and fog are such things, and nobody would
// notice that one is missing.
TEST_P(ScenesEnd, TheyChangeWhatIsThere) {
    for (const PlayedScene& scene : scenesOf(GetParam())) {
        // Goes by the quest's number and not by islandOf, so the quest that changes islands is not
        // looked up on the one where it begins.
        if (const int where = QuestIDToIsland(scene.quest); where != island().ActiveIsland()) travelTo(where);
        for (const AnimationActionConfig& change : scene.document.AnimationConfigs)
            EXPECT_TRUE(island().GetMetagameItem(change.MetagameItemId))
                << scene.name << " changes " << change.MetagameItemId;
    }
}

// During these lines the speaker needn't be in the picture: it shows the place that the line is about, or the
// speaker is still running there.
constexpr std::string_view saidFromElsewhere[] = {"A light! Out there!", "It's blinking. It says something.",
    "It asks what's for dinner.", "Half of it.", "And the other half?", "Not finished.",
    "He's blinking! From home!", "Crooked.", "Out there. Near the reef.", "Somebody winks! Behind the dark!",
    "Towards evening, lemons.", "I carried you! Did you feel it?", "There! Somebody in a hat!",
    "I'll be brief. It began with a wave.", "It burns."};

// The speaker must be in the picture. After a level Derov must be, too, since she has something to say
// about it.
TEST_P(ScenesEnd, PlayedToTheirEnd) {
    // Clamping leaves a place as it is exactly when it lies in the rectangle, borders included.
    const auto holds = [](const glm::vec2& from, const glm::vec2& to, const glm::vec2& place) {
        return glm::clamp(place, from, to) == place;
    };
    const auto watchAndAnswer = [&] {
        // A head up to 0.25 outside the picture is taken for a speaker whom the camera should
        // show; one further off isn't checked. So (1.4, 0.5) is ignored, (1.1, 0.5) fails, and
        // (0.5, 1.1) passes, because a head may stand out a little at the top. A y below 0.3 fails
        // too, as the dialog is there.
        constexpr float aboveTheDialog = 0.3f, overAHead = 1.13f, near = 0.25f;
        const std::optional<glm::vec2> head = speakersPlace();
        // The whole shown text is compared, so a line that is reworded in the game has to be
        // reworded in the list as well.
        if (head && holds(glm::vec2(-near), glm::vec2(1 + near), *head) &&
            std::ranges::find(saidFromElsewhere, textOf("bg_text")) == std::end(saidFromElsewhere)) {
            EXPECT_TRUE(holds({0, aboveTheDialog}, {1, overAHead}, *head))
                << "nobody sees who says '" << textOf("bg_text") << "', at " << head->x << ", " << head->y;
        }
        // Comes after the check, since the press may already bring the next line and another
        // speaker.
        answer();
    };
    eachScene(nothing, watchAndAnswer, [&](const PlayedScene& scene) {
        const MetaCharacterController* derov = island().people().GetCharacter("Derov");
        if (!derov) return;
        set(WhiteboardPredefinedId::LAST_COMPLETED_QUEST_ID, scene.quest);
        static_cast<Island&>(island()).SetActive(true);  // this happens when the player returns from a level
        const glm::vec2 feet = onScreen(derov->object().position());
        // Her feet must be in the lower four fifths of the picture, which leaves room above them
        // for the rest of her.
        EXPECT_TRUE(holds({0, 0}, {1, 0.8f}, feet))
            << "after " << scene.name << " and a level Derov stands at " << feet.x << ", " << feet.y;
    });
}

TEST_P(ScenesEnd, WithEachDialogSkipped) {
    eachScene(nothing, [this] {
        // SkipButton is not the ButtonSkip that SkippedInTheMiddle presses. It is pressed at every
        // turn at which it is shown.
        if (shown("SkipButton"))
            driver.press("SkipButton");
        else
            answer();
    });
}

TEST_P(ScenesEnd, SkippedAtOnce) {
    eachScene([](CinemaPlayer& player) { player.OnSuperSkip(); }, [this] { answer(); });
}

TEST_P(ScenesEnd, SkippedInTheMiddle) {
    int presses = 0;
    eachScene([&](CinemaPlayer&) { presses = 0; },
        [&] {
            // The twelfth turn comes about 4.8 s into the scene. The count matches only once, so a
            // scene that is over by then, or doesn't show the button at that moment, is played
            // without a skip.
            if (++presses == 12 && shown("ButtonSkip"))
                driver.press("ButtonSkip");
            else
                answer();
        });
}

// Each scene is skipped and then watched. Watching it must add nothing that skipping has left out.
TEST_P(ScenesEnd, SkippedTheyLeaveTheIslandAsTheirEndDoes) {
    // Hides the method island() in this test. Positions of characters are kept in the whiteboard
    // as integers that IntAsFloat turns back into floats, while the values of "_State" keys are
    // plain numbers.
    const auto island = [this] {
        std::map<std::string, float> state;
        for (const auto& [key, value] : game().whiteboard.GetItems())
            if (key.starts_with("XCHAR_") || key.starts_with("ZCHAR_"))
                state[key] = Whiteboard::IntAsFloat(value->Value());
            else if (key.ends_with("_State"))
                state[key] = static_cast<float>(value->Value());
        return state;
    };
    for (const PlayedScene& scene : scenesOf(GetParam())) {
        // The second round would begin on the wrong island, and the step that eachScene sets up
        // for the journey is missing here.
        if (scene.quest == leadsToTheSecondIsland) continue;
        goWhere(scene);
        std::map<std::string, float> skipped;
        // The skipped round must come first. In the other order its result would already hold all
        // that watching had changed, and nothing left out by the skip would show.
        for (const bool skips : {true, false}) {
            // The document is copied and not moved, because the second round needs it again.
            CinemaPlayer& player = play(scene.document, {.Id = scene.quest});
            if (skips) player.OnSuperSkip();
            watch([this] { answer(); });
            wait(0.2);
            if (skips) skipped = island();
        }
        // Characters may end up to 0.6 apart, but a state that differs by 1 fails. A key that only
        // watching has added reads as 0 in `skipped`, so it fails unless its value is near 0.
        for (const auto& [key, value] : island())
            EXPECT_NEAR(skipped[key], value, 0.6f) << scene.name << ": " << key;
    }
}

TEST_P(ScenesEnd, TappedAtRandom) {
    LooseRandom random(7);
    const glm::vec2 screen(engine.scene.shared<Visuals>().screen);
    eachScene(nothing, [&] {
        // Nobody answers here, so taps alone must bring the scene to its end. Four taps take
        // another 0.4 s, which watch doesn't count, so a scene gets up to about twice the usual
        // time. The loop stops as soon as a tap ends the scene.
        for (int tap = 0; tap < 4 && !over(); ++tap) {
            engine.input.press({random.range(0.f, screen.x), random.range(0.f, screen.y)});
            wait(0.05);
            engine.input.release();
            wait(0.05);
        }
    });
}

// A folder with the program's packs, from which a test can take packs away.
struct Packs {
    TemporaryFolder folder;
    Packs() {
        // These are links, so removing one from the folder leaves the program's own pack where it
        // is.
        for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
            std::filesystem::create_symlink(file.path(), folder / file.path().filename().string());
    }
};

// Packs has to be the first base: bases are made in this order, and ScenesEnd is given the path of
// its folder.
class ScenesEndAnyhow : private Packs, public ScenesEnd {
protected:
    ScenesEndAnyhow() : ScenesEnd({.fetched = true, .wholeIsland = true, .content = folder.path()}) {
        // Travels while all packs are still there, because takeAway rules out any journey
        // afterwards.
        goWhere(scenesOf(GetParam()).front());
    }
    void takeAway(const char* pack) {
        m_mayTravel = false;
        std::filesystem::remove(folder / pack);
    }
};

INSTANTIATE_TEST_SUITE_P(Area, ScenesEndAnyhow, testing::Range(1, lastArea + 1));

// The scenes themselves can still be read, since scenesOf opens ballance.uab in the program's
// folder and not in the one from which packs are removed.
TEST_P(ScenesEndAnyhow, WithoutTheirPicturesAndPeople) {
    for (const char* words : {"not found", "does not exist", "no open pack has"}) expectLog(words);
    game().assetManager.OnReload();
    takeAway("common.uab");
    takeAway("reloadable_meta.uab");
    eachScene(nothing, [this] { answer(); });
}

}  // namespace
