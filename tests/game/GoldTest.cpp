/*
 * Checks how coins are paid, saved and turned into goods. The fixture derives from GameStage, so
 * its tests set and read values of a running game directly. One test puts its own purse and shop,
 * with its own prices, over that game's whiteboard, and the last builds its own stage because it
 * presses buttons of the whole island.
 */
#include "GameStage.h"
#include "player/ids/BoosterIds.h"
#include "support/ExpectLog.h"

#include "content/BalanceData.h"
#include "player/MonotonicTimer.h"
#include "player/PaymentSystem.h"
#include "player/PurchaseManager.h"
#include "player/Reasons.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using enum WhiteboardPredefinedId;

class GoldTest : public testing::Test, protected GameStage {};

TEST_F(GoldTest, WhatAFullDiskHadNoRoomForIsSavedAtTheEndOnceItHas) {
    // A folder with the name of the temporary file keeps that file from being written, so the save
    // fails as on a full disk.
    const Path inTheWay = engine.writable / "wb_1.data_tmp";
    std::filesystem::create_directory(inTheWay);
    expectLog("wb_1.data: not saved");
    set(COINS, 777);
    game().SaveWhiteboardData();
    std::filesystem::remove(inTheWay);
    game().ReloadGame();
    driver.wait(0.1);
    // A fresh whiteboard reads the file again, so the value comes from the disk and not from
    // memory.
    Whiteboard file(engine.writable, engine.crashes);
    file.Load();
    EXPECT_EQ(file.valueOf(COINS), 777);
}

TEST_F(GoldTest, BuysDownToTheLastCoinAndWhatHasAPrice) {
    BallanceData costs;
    costs.ballanceValues = {{"Pickaxe", 100}, {"Pickaxe x3", 250}};
    // Each sold item without a price is reported in the log, so the messages have to be expected
    // before the shop is built.
    for (const PurchaseManager::Sold& sold : PurchaseManager::soldItems())
        if (!costs.ballanceValues.contains(sold.cost)) expectLog(fmt::format("'{}' has no price", sold.cost));
    int saves = 0;
    Purse purse(game().whiteboard, [&] { ++saves; });
    PurchaseManager shop(game().whiteboard, purse, costs.ballanceValues);
    set(COINS, 450);
    // 450 - 250 leaves 200. Three more at 100 each are refused, two bring the coins to 0, and 3 +
    // 2 makes five pickaxes. Only the two successful purchases save.
    EXPECT_TRUE(shop.Purchase(PurchaseItem::PICKAXE_X3));
    EXPECT_FALSE(shop.Purchase(PurchaseItem::PICKAXE, 3));
    EXPECT_TRUE(shop.Purchase(PurchaseItem::PICKAXE, 2));
    EXPECT_FALSE(shop.Purchase(PurchaseItem::REFILL_LIVES)) << "nothing is free by mistake";
    EXPECT_EQ(valueOf(COINS), 0);
    EXPECT_EQ(valueOf(PICKAXE_COUNT), 5);
    EXPECT_EQ(saves, 2);
}

TEST_F(GoldTest, PaysOrSaysThatThereIsNotEnough) {
    set(COINS, 10);
    EXPECT_FALSE(game().feature<PaymentSystem>()->Pay(11, Reasons::look));
    driver.wait(0.1);
    EXPECT_TRUE(shown("ShopV3(Clone)"));
    EXPECT_TRUE(game().feature<PaymentSystem>()->Pay(10, Reasons::look));
    EXPECT_EQ(valueOf(COINS), 0);
}

TEST_F(GoldTest, InfiniteBoostersRunOnFromTheirEndOrFromNow) {
    const int now = game().clock.getTotalSecondsNow();
    struct Case {
        int end, expected;
    };
    // 30 minutes are 1800 seconds. They are added to an end that is still to come, but to the
    // present time if the end has passed or is 0. The amount itself then goes back to 0.
    for (const Case& c :
        {Case{now + 600, now + 600 + 1800}, Case{now - 3600, now + 1800}, Case{0, now + 1800}}) {
        set(INFINITE_BOOSTER_BOMB_TIMEOUT, c.end);
        set(INFINITE_BOOSTER_BOMB, 30);
        EXPECT_EQ(valueOf(INFINITE_BOOSTER_BOMB_TIMEOUT), c.expected);
        EXPECT_EQ(valueOf(INFINITE_BOOSTER_BOMB), 0);
    }
}

TEST(GoldInClubsTest, ARefillOfLivesBringsWhatIsMissing) {
    GameStage stage({.wholeIsland = true});
    const int price = stage.game().feature<PurchaseManager>()->getItemCost(PurchaseItem::REFILL_LIVES);
    stage.set(LIVES, 4);
    stage.set(COINS, price + 100);
    int reported = 0;
    // The refill takes the lives from 4 to 7, so the reported amount has to be the 3 that were
    // missing.
    stage.game().purse.OnMove.connect(
        [&](const Purse::Amounts&, const MoveReason& reason) { reported = reason.amount; });
    stage.press("ButtonLives");
    stage.driver.wait(0.5);
    stage.press("ButtonRefill");
    EXPECT_EQ(stage.valueOf(LIVES), 7);
    EXPECT_EQ(stage.valueOf(COINS), 100);
    EXPECT_EQ(reported, 3);
}

}  // namespace
