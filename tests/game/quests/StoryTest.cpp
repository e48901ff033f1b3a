// Plays the whole story, area by area, with no more stars than its levels pay. The program ends in the middle
// of each quest and just after it, and the player comes back.

#include "GameStage.h"

#include "Story.h"
#include "content/AssetManager.h"
#include "level/LevelBalance.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "player/Reasons.h"
#include "player/ids/StoryIds.h"
#include "quests/Inventory.h"
#include "quests/QuestsManager.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

using enum WhiteboardPredefinedId;

// Plays one area per test parameter through the game's popups and scenes, while the levels between
// them are counted as won without being played. The constructor gathers the quests into story,
// then either presses the play button for area 1 or builds the state that the earlier areas would
// have left. From there the test goes round in turns: collect a chapter's reward, open the quests,
// win levels until a step can be paid, let mend play its scene. mend also restarts the program, so
// the game and its quests are fetched anew through stage.
class StoryTest : public testing::TestWithParam<int> {
protected:
    StoryTest() {
        // Chapters are read from 1 up to the first number without a file. This leaves story sorted
        // by area, and comeThisFar relies on that when it stops at the first quest of its own
        // area.
        for (int area = 1; area <= lastArea; ++area)
            for (int chapter = 1; const auto config = chapterOf(area, chapter); ++chapter)
                story.insert(story.end(), config->Quests.begin(), config->Quests.end());
        stage.driver.setFrame(1.0 / 15);
        if (GetParam() > 1)
            comeThisFar();
        else
            stage.driver.press("ButtonPlay");
    }

    // Puts the player where he is once he has finished the areas before this one. He has won as many levels
    // as were needed for their stars.
    void comeThisFar() {
        Whiteboard& whiteboard = stage.game().whiteboard;
        for (const char* key : {"TUTORIAL_QUEST_GAINED_STARS", "Q110010S"}) whiteboard.RemoveData(key);
        for (const Quest& quest : story) {
            if (quest.Area >= GetParam()) break;
            for (int step = 1; step <= quest.NumOfSteps(); ++step) {
                while (stage.valueOf(STARS) < quest.starsOf(step)) winLevel();
                stage.game().purse.move({{STARS, -quest.starsOf(step)}}, {Reasons::questStep});
            }
            whiteboard.SetKeyValue(fileNameOf(quest.PreviewImg) + "_State", quest.NumOfSteps());
            stage.set(LAST_COMPLETED_QUEST_ID, quest.Id);
        }
        Inventory inventory(stage.game().assetManager, whiteboard);
        // A thing that was both given and used earlier is added and then taken away again.
        // Skipping it would leave it out of the total of given things that the test compares at
        // its end.
        for (const InventoryData& thing : inventory.things()) {
            if (given(thing, GetParam() - 1)) inventory.change(thing.ItemName, true);
            if (used(thing, GetParam() - 1)) inventory.change(thing.ItemName, false);
        }
        stage.set(TUTORIAL_ID, 1);
        stage.set(TUTORIAL_STEP_ID, 3);
        stage.set(QUEST_AREA, GetParam());
        // The levels won on the way here belong to earlier areas. Without the reset, mend would
        // hold them against its limit of three at the first scene.
        levelsSinceScene = 0;
        stage.travelTo(QuestIDToIsland(stage.valueOf(LAST_COMPLETED_QUEST_ID)));
    }
    std::optional<QuestsConfig> chapterOf(int area, int chapter) {
        // The shift binds tighter than the bar, so the chapter sits above the lowest sixteen bits:
        // area 2 with chapter 1 gives 2 | 65536 = 65538.
        const std::string file =
            fmt::format("Assets/Bundles/Quest/QuestData/json/{}.json", area | chapter << 16);
        if (!stage.game().assetManager.CanLoadBalanceAsset(file)) return {};
        return readRecord<QuestsConfig>(stage.game().assetManager.LoadFallbackBalanceAsset(file), file);
    }
    static bool given(const InventoryData& thing, int untilArea) {
        return QuestIDToArea(thing.QuestIDAdd) <= untilArea;
    }
    static bool used(const InventoryData& thing, int untilArea) {
        return thing.QuestIDUse > 0 && QuestIDToArea(thing.QuestIDUse) <= untilArea;
    }

    // Gives what the next level pays, without playing it.
    void winLevel() {
        const int level = stage.valueOf(CURRENT_LEVEL);
        const int difficulty = stage.game().levels.getCurrentLevelDifficulty(level);
        // The rewards of the difficulties follow one another, so the difficulty serves as an
        // offset from the first.
        const int stars = m_balance->getRewardData(RewardData::WIN_STARS_REWARD + difficulty);
        stage.game().purse.move({{STARS, stars}}, {Reasons::levelWon});
        stage.set(CURRENT_LEVEL, level + 1);
        ++levelsSinceScene;
    }
    int stateOf(const std::string& item) { return stage.game().whiteboard.valueOf(item + "_State"); }

    // All that a step changes for the player.
    struct Place {
        int stars, step, state;
        bool operator==(const Place&) const = default;
        friend void PrintTo(const Place& place, std::ostream* out) {
            *out << place.stars << " stars, step " << place.step << ", state " << place.state;
        }
    };
    Place placeIn(const Quest& quest) {
        return {stage.valueOf(STARS), quests().GetCurrentStepOfQuest(quest.Id),
            stateOf(fileNameOf(quest.PreviewImg))};
    }

    void beginScene(int quest) {
        const SceneObject* card = stage.driver.find(std::to_string(quest));
        ASSERT_TRUE(card) << quest;
        const SceneObject* quiet = card->find("ButtonDoIt2");  // the button of all cards but the first
        stage.driver.press(quiet->active() ? *quiet : *card->find("ButtonDoIt"));
        stage.driver.waitFor("its scene", [&] { return stage.island().IsPlayingQuest(); });
    }
    // Takes the next step towards the open quests. Returns true once they are open.
    bool reachQuests() {
        // The result tells how things stood on entry. Even a press on the button returns false,
        // and the caller lets some time pass before it asks again.
        if (stage.shown("QuestPopupV4(Clone)")) return true;
        if (stage.shown("ButtonQuest") && stage.game().popups.IsEmpty())
            stage.driver.press("ButtonQuest");
        else
            stage.driver.pressKey(Key::back);  // another popup has opened by itself
        return false;
    }

    // Ends the program while the scene plays. The player must come back to where he was before it.
    void cutInTheMiddle(const Quest& quest) {
        stage.game().SaveWhiteboardData();  // with what the levels have paid
        const Place before = placeIn(quest);
        beginScene(quest.Id);
        stage.driver.wait(3);
        startAgain(stage.driver);
        EXPECT_EQ(placeIn(quest), before) << quest.Id;
        // mend begins the same scene once more, so the popup must be open on return. A hundred
        // tries, half a second apart, allow about 50 seconds.
        for (int tries = 0; !reachQuests(); ++tries) {
            ASSERT_LT(tries, 100);
            stage.driver.wait(0.5);
        }
        stage.driver.wait(1);
    }
    void cutAfterwards(const Quest& quest) {
        // Unlike cutInTheMiddle, this saves nothing itself before the restart, so the finished
        // step must have been stored without a call from here.
        const Place after = placeIn(quest);
        startAgain(stage.driver);
        EXPECT_EQ(placeIn(quest), after) << quest.Id;
    }

    void mend(const Quest& quest) {
        const int id = quest.Id, step = quests().GetCurrentStepOfQuest(id);
        const std::string item = fileNameOf(quest.PreviewImg);
        const int before = stateOf(item);
        EXPECT_LE(levelsSinceScene, 3) << id;
        levelsSinceScene = 0;
        if (step == 1) cutInTheMiddle(quest);
        beginScene(id);
        watchScene(stage.driver);
        EXPECT_GT(stateOf(item), before) << id << " step " << step;
        EXPECT_TRUE(stage.island().GetMetagameItem(item)) << item;
        EXPECT_EQ(stage.island().ActiveIsland(), QuestIDToIsland(id)) << id;
        EXPECT_TRUE(quests().IsQuestStepFinished(id, step)) << id << " step " << step;
        if (step == quest.NumOfSteps()) cutAfterwards(quest);
    }
    // A key without a slash comes back whole, since npos + 1 wraps to 0.
    static std::string fileNameOf(const std::string& key) { return key.substr(key.rfind('/') + 1); }
    QuestsManager& quests() { return *stage.game().feature<QuestsManager>(); }
    // Picks the first open quest that has a step left and stars enough for it, or null if there is
    // none.
    const Quest* payable() {
        for (const int id : quests().openQuests())
            if (quests().GetCurrentStepOfQuest(id) < QuestsManager::ALL_STEPS_FINISHED && quests().canPay(id))
                return quests().GetQuestById(id);
        return nullptr;
    }

    GameStage stage{{.fetched = true, .firstScreen = true, .story = true}};
    std::vector<Quest> story;
    // Uses the asset manager of stage and so must be declared after it. The constructor's body
    // already needs it for winLevel.
    std::unique_ptr<LevelBalance> m_balance = std::make_unique<LevelBalance>(stage.game().assetManager);
    int levelsSinceScene = 0;
};

INSTANTIATE_TEST_SUITE_P(Area, StoryTest, testing::Range(1, lastArea + 1));

TEST_P(StoryTest, LevelsPayForAllItsQuests) {
    const int area = GetParam();
    if (area == 1) watchScene(stage.driver);
    const auto over = [&] { return stage.valueOf(QUEST_AREA) > area; };
    int scenes = 0, waited = 0;
    while (!over()) {
        stage.driver.wait(0.5);
        if (stage.shown("ButtonReward")) {
            const int coins = stage.valueOf(COINS);
            const int pays = quests().chapterReward().at(COINS);
            stage.driver.wait(3);
            stage.press("ButtonReward");
            EXPECT_EQ(stage.valueOf(COINS), coins + pays);
            stage.driver.wait(2);
            if (quests().NoMoreQuests()) break;
            stage.driver.waitFor("the next chapter's name", [&] { return stage.shown("TextName"); });
            stage.driver.waitFor("its end", [&] { return !stage.shown("TextName"); });
            continue;
        }
        if (!reachQuests()) {
            ASSERT_LT(++waited, 100);
            continue;
        }
        waited = 0;
        stage.driver.wait(1);
        // While a finished quest is still listed as open there is nothing to pay, so the loop goes
        // round until the game has moved on.
        const bool ends = std::ranges::any_of(quests().openQuests(),
            [&](int id) { return quests().GetCurrentStepOfQuest(id) == QuestsManager::ALL_STEPS_FINISHED; });
        if (ends || quests().openQuests().empty()) continue;
        while (!payable() && levelsSinceScene < 10) winLevel();
        if (stage.shown("QuestPopupV4(Clone)")) {  // the popup has to be opened again to show the new stars
            quests().HideQuestPopup();
            quests().OpenQuest();
            stage.driver.wait(1);
        }
        // The loop above gives up at 10 levels, so a quest that can't be paid fails here instead
        // of running for ever. More than 3 levels already count as a failure in mend.
        const Quest* next = payable();
        ASSERT_TRUE(next);
        // A copy, because mend restarts the program and the pointer belongs to the manager from
        // before.
        const Quest quest = *next;
        mend(quest);
        // A failed ASSERT in a helper leaves just that helper, so the test has to look for it here
        // in order to stop.
        if (HasFatalFailure()) return;
        ++scenes;
    }
    EXPECT_EQ(quests().NoMoreQuests(), area == lastArea) << "the story's end";
    const auto steps = [&](int sum, const Quest& quest) {
        return quest.Area == area ? sum + quest.NumOfSteps() : sum;
    };
    // One scene is one step, so quests of 2 and 3 steps make 5 scenes. The scene that
    // cutInTheMiddle breaks off isn't counted.
    EXPECT_EQ(scenes, std::accumulate(story.begin(), story.end(), 0, steps));
    const std::vector<InventoryData> things =
        Inventory(stage.game().assetManager, stage.game().whiteboard).things();
    const auto areGiven =
        std::ranges::count_if(things, [&](const auto& thing) { return given(thing, area); });
    const auto areUsed = std::ranges::count_if(things, [&](const auto& thing) { return used(thing, area); });
    // With 7 things given and 4 of them used, this value has to be 7 and the next one 3.
    EXPECT_EQ(stage.game().whiteboard.valueOf("IincY"), areGiven);
    EXPECT_EQ(stage.game().whiteboard.valueOf("IcounterY"), areGiven - areUsed);
}

}  // namespace
