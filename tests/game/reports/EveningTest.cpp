// A played evening reads as a story.

#include "LevelPlayer.h"
#include "Story.h"
#include "game/GameStage.h"
#include "support/GameServer.h"
#include "support/departments/BackOffice.h"

#include "level/LevelManager.h"
#include "purchases/PurchaseService.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

class EveningTest : public testing::Test {
protected:
    EveningTest() { replaceFile(prices, R"({"products": {"gold_4.99": {"price": 4.99}}})"); }

    GameStageOptions evening(const Path& player = {}) {
        const auto office = server.department<BackOffice>();
        return {.wholeIsland = true,
            .story = true,
            .player = player,
            .gameServer = server.url(),
            .servers = {{"backOffice", office->url()}},
            .keys = {{"backOffice", BackOffice::token()}, {"backOfficeSalt", BackOffice::salt}},
            .localStore = prices,
            .online = true};
    }
    static void playLevel(GameStage& stage, bool toItsEnd = true) {
        stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        LevelPlayer player(stage.driver);
        player.waitForBoard();
        stage.levelManager().board()->turns().setTurnsLeft(99);  // he plays well
        if (!toItsEnd) return void(player.play(1));
        player.playToEnd();
    }
    static void backToIsland(GameStage& stage) {
        stage.game().BackFromLevelToMeta();
        stage.driver.wait(1);
    }

    TemporaryFolder folder;
    Path prices = folder / "prices.json";
    GameServer server;
};

TEST_F(EveningTest, ReadsAsAStory) {
    TemporaryFolder kept;
    {
        GameStage stage(evening());
        stage.driver.setFrame(1.0 / 15);
        watchScene(stage.driver);
        for (int quest = 0; quest < 2; ++quest) {
            while (stage.valueOf(STARS) < 1) {
                playLevel(stage);
                backToIsland(stage);
            }
            waitForQuests(stage.driver);
            stage.driver.waitFor("a quest", [&] { return stage.shown("ButtonDoIt"); });
            stage.driver.wait(1);
            stage.press("ButtonDoIt");
            stage.driver.wait(1.5);
            watchScene(stage.driver);
        }
        while (stage.valueOf(CURRENT_LEVEL) < 10) {
            playLevel(stage);
            backToIsland(stage);
        }
        playLevel(stage, false);
        stage.levelManager().board()->turns().setTurnsLeft(0);
        stage.driver.waitFor("an offer", [&] { return stage.shown("ButtonGiveUp"); });
        stage.press("ButtonGiveUp");
        stage.driver.wait(1);
        backToIsland(stage);
        stage.game().feature<PurchaseService>()->BuyProduct("gold_4.99");
        stage.driver.wait(10);
        playLevel(stage, false);  // and the battery is empty
        stage.driver.wait(10);
        std::filesystem::copy(stage.engine.writable, kept.path(),
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    }
    GameStage next(evening(kept.path()));
    next.driver.setFrame(1.0 / 15);
    next.driver.wait(10);

    std::string story;
    std::vector<std::string> names;
    for (const Json& event : server.department<BackOffice>()->events()) {
        story += BackOffice::line(event) + "\n";
        names.push_back(event["event_name"]);
    }
    const Path text = Path(PROGRAM_FOLDER) / "pictures" / "evening.txt";
    std::filesystem::create_directories(text.parent_path());
    replaceFile(text, story);
    const auto times = [&](const char* what) {
        int found = 0;
        for (std::size_t at = story.find(what); at != story.npos; at = story.find(what, at + 1)) ++found;
        return found;
    };
    EXPECT_THAT(names, testing::Contains("REGISTRATION").Times(1));
    EXPECT_THAT(names, testing::Contains("LOGIN").Times(2));
    EXPECT_THAT(names, testing::Contains("TRANSACTION_RESULT").Times(1));
    EXPECT_EQ(times(": won"), 9) << story;
    EXPECT_EQ(times(": lost"), 1) << story;
    EXPECT_EQ(times(": left"), 1) << story;  // told by the next start
    EXPECT_EQ(times(": done"), 2) << story;
    EXPECT_EQ(times("its scene begins"), 2) << story;
    EXPECT_LT(story.find(": lost"), story.find("TRANSACTION_RESULT"));
    EXPECT_LT(story.rfind("LOGIN"), story.find(": left"));
}

}  // namespace
