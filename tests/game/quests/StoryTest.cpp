// The whole story, mended with no more stars than its levels pay.

#include "game/GameStage.h"

#include "Story.h"
#include "content/AssetManager.h"
#include "level/LevelBalance.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "quests/QuestsManager.h"

#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

class StoryTest : public testing::Test {
protected:
    // Gives what the next level pays, without playing it.
    void winLevel() {
        const int level = stage.valueOf(CURRENT_LEVEL);
        const int difficulty = stage.game().levels.getCurrentLevelDifficulty(level);
        const int stars = m_balance->getRewardData(RewardData::WIN_STARS_REWARD + difficulty);
        stage.game().purse.move({{STARS, stars}}, {});
        stage.set(CURRENT_LEVEL, level + 1);
        ++levelsSinceScene;
    }
    int stateOf(const std::string& item) { return stage.game().whiteboard.valueOf(item + "_State"); }

    void mend(const Quest& quest) {
        const int id = quest.Id, step = quests().GetCurrentStepOfQuest(id);
        const std::string item = fileNameOf(quest.PreviewImg);
        const int before = stateOf(item);
        EXPECT_LE(levelsSinceScene, 3) << id;
        levelsSinceScene = 0;
        const SceneObject* card = stage.driver.find(std::to_string(id));
        ASSERT_TRUE(card) << id;
        stage.driver.press(*card->find("ButtonDoIt"));
        stage.driver.waitFor("its scene", [&] { return stage.island().IsPlayingQuest(); });
        watchScene(stage.driver);
        EXPECT_GT(stateOf(item), before) << id << " step " << step;
        EXPECT_TRUE(stage.island().GetMetagameItem(item)) << item;
        EXPECT_EQ(stage.island().ActiveIsland(), QuestIDToIsland(id)) << id;
        EXPECT_TRUE(quests().IsQuestStepFinished(id, step)) << id << " step " << step;
    }
    static std::string fileNameOf(const std::string& key) { return key.substr(key.rfind('/') + 1); }
    QuestsManager& quests() { return *stage.game().feature<QuestsManager>(); }
    const Quest* payable() {
        for (const int id : quests().openQuests())
            if (quests().GetCurrentStepOfQuest(id) < QuestsManager::ALL_STEPS_FINISHED && quests().canPay(id))
                return quests().GetQuestById(id);
        return nullptr;
    }

    GameStage stage{{.wholeIsland = true, .story = true}};
    std::unique_ptr<LevelBalance> m_balance = std::make_unique<LevelBalance>(stage.game().assetManager);
    int levelsSinceScene = 0;
};

TEST_F(StoryTest, LevelsPayForAllQuestsOfBothIslands) {
    stage.driver.setFrame(1.0 / 15);
    watchScene(stage.driver);
    int scenes = 0, chapters = 0, waited = 0;
    while (!quests().NoMoreQuests()) {
        stage.driver.wait(0.5);
        if (stage.shown("ButtonReward")) {
            const int coins = stage.valueOf(COINS);
            const int pays = quests().chapterReward().at(COINS);
            stage.driver.wait(3);
            stage.press("ButtonReward");
            EXPECT_EQ(stage.valueOf(COINS), coins + pays);
            ++chapters;
            stage.driver.wait(2);
            if (quests().NoMoreQuests()) break;
            stage.driver.waitFor("the next chapter's name", [&] { return stage.shown("TextName"); });
            stage.driver.waitFor("its end", [&] { return !stage.shown("TextName"); });
            continue;
        }
        if (!stage.shown("QuestPopupV4(Clone)")) {
            if (stage.shown("ButtonQuest"))
                stage.driver.press("ButtonQuest");
            else
                stage.driver.pressKey(Key::back);  // another popup has opened by itself
            ASSERT_LT(++waited, 100);
            continue;
        }
        waited = 0;
        stage.driver.wait(1);
        const bool ends = std::ranges::any_of(quests().openQuests(),
            [&](int id) { return quests().GetCurrentStepOfQuest(id) == QuestsManager::ALL_STEPS_FINISHED; });
        if (ends || quests().openQuests().empty()) continue;
        while (!payable() && levelsSinceScene < 10) winLevel();
        if (stage.shown("QuestPopupV4(Clone)")) {  // shows the new stars when it is opened again
            quests().HideQuestPopup();
            quests().OpenQuest();
            stage.driver.wait(1);
        }
        const Quest* next = payable();
        ASSERT_TRUE(next);
        const Quest quest = *next;
        mend(quest);
        if (HasFatalFailure()) return;
        ++scenes;
    }
    EXPECT_TRUE(stage.shown("LegendaryHeader"));
    EXPECT_EQ(chapters, 13);
    EXPECT_EQ(scenes, 92);
    EXPECT_EQ(stage.game().whiteboard.valueOf("IincY"), 10);
    EXPECT_EQ(stage.game().whiteboard.valueOf("IcounterY"), 0);  // each thing has found its use
}

}  // namespace
