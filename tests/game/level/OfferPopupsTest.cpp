#include "GameStage.h"

#include "Board.h"
#include "LevelPlayer.h"
#include "content/AssetManager.h"
#include "level/IntroLevelPopup.h"
#include "level/LevelBalance.h"
#include "level/LevelManager.h"
#include "level/OutOfLivesPopup.h"
#include "level/OutOfMoveTimePopup.h"
#include "player/LivesGenerator.h"
#include "player/PurchaseManager.h"
#include "player/ids/BoosterIds.h"
#include "popups/OwnedPopup.h"
#include "shop/ShopManager.h"
#include "ui/Canvas.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

class OfferPopupsTest : public testing::Test, protected GameStage {
protected:
    void playLevel(int number) {
        set(CURRENT_LEVEL, number);
        game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
        const ILevelManager& level = levelManager();
        driver.waitFor("a level to be played", [&] { return engine.presses.on() && !level.isStarting(); });
    }
};

TEST_F(OfferPopupsTest, MoreMovesAndWhatIsMissing) {
    playLevel(3);
    Quorb::Goals& goals = levelManager().board()->goals();
    const int asked = goals[0].count.Value();
    for (int collected = 0; collected < asked + 3; ++collected) goals.increaseGoal(0);
    struct Case {
        LevelContinueState step;
        const char *moves, *boosters, *line;
    };
    const auto goalsAreLifted = [this] {
        const auto* canvas = driver.need("ImageBGCounter2").get<Canvas>();
        return canvas && canvas->hasOwnSorting();
    };
    for (const Case& c :
        {Case{LevelContinueState::DEFAULT, "5Moves(Clone)", nullptr, "5 moves</color> to keep"},
            Case{LevelContinueState::DEFAULT_PICKAXE, "5Moves(Clone)", "Boosters05(Clone)",
                "5 moves</color> and"},
            Case{LevelContinueState::OUT_OF_MOVE_TIME_7, "50Moves(Clone)", "Boosters03(Clone)",
                "50 moves</color> and"}}) {
        OutOfMoveTimePopup popup(game().assetManager, c.step);
        popup.Show(kindOf(CoreGameType::Regular).outOfMoves[0]);
        driver.wait(0.5);
        EXPECT_TRUE(shown(c.moves));
        EXPECT_EQ(shown("HolderBoosters"), c.boosters != nullptr);
        EXPECT_TRUE(!c.boosters || shown(c.boosters));
        EXPECT_THAT(textOf("TextQuit"), testing::HasSubstr(c.line));
        EXPECT_TRUE(goalsAreLifted());
        EXPECT_EQ(textOf("OutOfMovesRegular(Clone)/OutofmovesMain/popup/Goals/Goal01/Current"),
            std::to_string(asked))
            << "never more than the goal";
        std::vector<int> answers;
        popup.OnResult.connect(
            [&](const auto& answer) { answers.push_back(static_cast<int>(answer.action)); });
        for (const char* button : {"ButtonSpeedUp", "ButtonGiveUp", "ButtonClose"}) press(button);
        EXPECT_THAT(answers, testing::ElementsAre(0, 1, 1));
        popup.Hide();
        driver.wait(0.1);
        EXPECT_FALSE(goalsAreLifted());
    }
}

TEST_F(OfferPopupsTest, EachOfferOfMoreMovesHasItsOwnPrice) {
    playLevel(2);
    LevelPlayer player(driver);
    player.waitForBoard();
    const LevelBalance balance(game().assetManager);
    int coins = 5000;
    set(COINS, coins);
    for (int step = 0; step < 3; ++step) {
        levelManager().board()->turns().setTurnsLeft(1);
        player.play(1);
        driver.waitFor(
            "the offer", [&] { return shown("OutOfMovesRegular(Clone)"); }, 60);
        driver.wait(0.5);
        press("ButtonSpeedUp");
        coins -= balance.movesPurchase(static_cast<LevelContinueState>(step))->Cost;
        EXPECT_EQ(valueOf(COINS), coins) << step;
        driver.wait(3);
    }
}

TEST_F(OfferPopupsTest, TheShopKnowsWhyThePlayerComes) {
    const auto comesAfter = [this](const char* button) {
        driver.wait(0.5);
        press(button);
        const auto* window = game().feature<ShopManager>()->window();
        const ShopOpening from = window ? window->m_from : ShopOpening{ShopWindowTrigger::Sale};
        press("ShopV3(Clone)/Panel/ButtonX");
        return std::pair(from.trigger, from.location);
    };
    using enum ShopWindowTrigger;
    set(COINS, 0);
    {
        IntroLevelPopup popup(game());
        set(CURRENT_LEVEL, 11);  // this level opens the first booster
        set(PREGAME_BOOSTER_TWO_SMALL_BOMBS_ENABLED, 1);
        popup.Show(CoreGameType::Regular, false);
        driver.wait(0.5);
        press("BoosterHolder01");
        EXPECT_EQ(comesAfter("BuyBooster2Bombs2(Clone)/Panel2/TopRight/ButtonCoins"),
            std::pair(BankPressed, PlayerLocation::IntroLevel));
    }
    playLevel(3);
    static_cast<ILevelManager&>(levelManager()).OnOutOfMoveTime();
    EXPECT_EQ(comesAfter("ButtonSpeedUp"), std::pair(OutOfGold, PlayerLocation::Level));
    EXPECT_EQ(comesAfter("OutOfMovesRegular(Clone)/Panel2/TopRight/ButtonCoins"),
        std::pair(BankPressed, PlayerLocation::Level));
}

TEST_F(OfferPopupsTest, NewLivesAreForSaleAndAnyLifeWillDo) {
    using enum OutOfLivesPopupResultEventArg::Action;
    set(LIVES, 0);
    std::vector<OutOfLivesPopupResultEventArg::Action> answers;
    const auto open = [&](OutOfLivesPopup& popup) {
        popup.Show();
        popup.OnResult.connect([&](const OutOfLivesPopupResultEventArg& answer) {
            answers.push_back(answer.action);
            popup.Hide();
        });
        driver.wait(0.5);
    };
    OutOfLivesPopup popup(game());
    open(popup);
    EXPECT_FALSE(shown("GetLivesButton"));
    const int price = game().feature<PurchaseManager>()->getItemCost(PurchaseItem::REFILL_LIVES);
    EXPECT_EQ(driver.need("ButtonRefill").find<Text>("TextAmount")->text(), std::to_string(price));
    set(COINS, price - 1);
    press("ButtonRefill");
    EXPECT_TRUE(answers.empty());
    press("ButtonX");  // closes the shop
    set(COINS, price);
    press("ButtonRefill");
    EXPECT_EQ(valueOf(LIVES), 7);
    EXPECT_EQ(valueOf(COINS), 0);
    set(LIVES, 0);
    OutOfLivesPopup waiting(game());
    open(waiting);
    game().feature<LivesGenerator>()->AddLives(1);  // a life that has grown back
    driver.wait(0.1);
    EXPECT_THAT(answers, testing::ElementsAre(Retry, Retry));
}

TEST_F(OfferPopupsTest, WhatHasComeByItselfIsNotSoldAnyMore) {
    struct Case {
        WhiteboardPredefinedId comes;
        int amount;
    };
    for (const Case& each : {Case{LIVES, 1}, Case{INFINITIVE_LIVES, 30}}) {
        SCOPED_TRACE(enumName(each.comes));
        set(LIVES, 0);
        set(COINS, 5000);
        int answers = 0;
        OutOfLivesPopup popup(game());
        popup.Show();
        popup.OnResult.connect([&](const OutOfLivesPopupResultEventArg& answer) {
            answers += answer.action == OutOfLivesPopupResultEventArg::Action::Retry ? 1 : 100;
            popup.Hide();
        });
        driver.wait(0.5);
        game().popups.OpenBankPopup();
        driver.wait(0.5);
        set(each.comes, each.amount);
        // The finger was already on this button when the shop opened over it, and is lifted now.
        driver.need("ButtonRefill").get<ClickButton>()->click();
        driver.wait(0.5);
        EXPECT_EQ(answers, 0) << "the shop lies over it";
        press("ButtonX");
        driver.wait(0.5);
        EXPECT_EQ(answers, 1);
        EXPECT_EQ(valueOf(COINS), 5000);
    }
}

TEST_F(OfferPopupsTest, WithoutLivesALevelLeadsBackToTheIsland) {
    playLevel(2);
    set(LIVES, 0);
    OutOfLivesPopup popup(game());
    popup.Show();
    GameMode then = GameMode::None;
    popup.OnResult.connect([&](const OutOfLivesPopupResultEventArg&) { then = game().Mode(); });
    driver.wait(0.5);
    press("ButtonClose");
    EXPECT_EQ(then, GameMode::Metagame);
}

TEST_F(OfferPopupsTest, AQuestionIsGoneBeforeItsAnswerActs) {
    OwnedPopup popup;
    int givenUp = 0;
    const auto ask = [&] {
        return popup.ask(game().assetManager, kindOf(CoreGameType::Regular).quit[0],
            {{"ButtonClose"}, {"ButtonPlay", [&] { givenUp += popup.isOpen() ? 0 : 1; }}});
    };
    EXPECT_TRUE(ask());
    EXPECT_FALSE(ask());  // a second question isn't opened meanwhile
    driver.wait(0.5);
    press("ButtonClose");
    EXPECT_FALSE(popup.isOpen());
    EXPECT_TRUE(ask());
    driver.wait(0.5);
    press("ButtonPlay");
    EXPECT_EQ(givenUp, 1);
}

TEST_F(OfferPopupsTest, TheShellPromisesWhatItsLevelKeeps) {
    for (const auto& [level, begins] :
        {std::pair{4, "In the next levels"}, std::pair{5, "Set off rockets"}}) {
        playLevel(level);
        press("ButtonChibi");
        EXPECT_TRUE(textOf("CanvasDetonateRainbow(Clone)/Panel/Text").starts_with(begins)) << level;
        game().BackFromLevelToMeta();
    }
}

TEST_F(OfferPopupsTest, WhatThePlayerOpenedOverALevelEndsWithIt) {
    playLevel(17);
    press("ButtonChibi");
    ASSERT_TRUE(shown("CanvasDetonateRainbow(Clone)"));
    driver.pressKey(Key::back);  // closes the question, and no popup behind it
    driver.wait(0.5);
    EXPECT_FALSE(shown("CanvasDetonateRainbow(Clone)"));
    press("ButtonChibi");
    ASSERT_TRUE(shown("CanvasDetonateRainbow(Clone)"));
    game().BackFromLevelToMeta();
    driver.wait(0.5);
    EXPECT_FALSE(shown("CanvasDetonateRainbow(Clone)"));
}

}  // namespace
