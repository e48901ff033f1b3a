// Three packs a day for coins, and two for the points of challenges. Each can be taken once.

#include "GameStage.h"

#include "level/IntroLevelPopup.h"
#include "level/LevelTypes.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ShopIds.h"
#include "shop/ChallengePacks.h"
#include "shop/HappyHourPackController.h"
#include "ui/ScrollView.h"
#include "ui/Text.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

constexpr std::string_view holder =
    "ShopV3(Clone)/Panel/Ground/ExtendedScroll/Window/Content/BoosterPacksHolder/holder";

class PacksTest : public testing::Test, protected GameStage {
protected:
    PacksTest() : GameStage({.screen = {.width = 640, .height = 360}}) { set(CURRENT_LEVEL, 20); }

    void openRange() {
        game().popups.OpenBankPopup();
        driver.wait(0.5);
        press("MoreOffers(Clone)");
        driver.wait(0.5);
    }
    SceneObject& pack(std::size_t place) { return *driver.need(holder).children()[place]; }
    void take(std::size_t place) {
        driver.press(*pack(place).findBelow("ButtonRefill"));
        driver.wait(0.5);
    }
    void nextDay(int days = 1) {
        const std::int64_t now = game().clock.GetCurrentDateTime() + days * 86'400'000LL;
        game().clock.onServerUTCRecieved(now);
        driver.wait(0.2);
    }
};

TEST_F(PacksTest, TheShortPageBeginsWithWhatSuitsTheBuyer) {
    game().popups.OpenBankPopup();
    driver.wait(0.5);
    for (const auto& [place, price] : {std::pair("Pack1", "1.99"), std::pair("Pack2", "6.99")})
        EXPECT_THAT(
            textOf(fmt::format("ShopV3(Clone)/Panel/Ground/MiniScroll/{}/RegularPack(Clone)/BtnG", place)),
            testing::HasSubstr(price));
}

TEST_F(PacksTest, ACardSaysHowManyMoreGoodsItBringsThanItShows) {
    openRange();
    std::vector<std::string> said;
    for (const auto* card : engine.scene.getAll<HappyHourPackController>())
        if (const SceneObject* note = card->object().findBelow("Note"))
            said.push_back(note->activeSelf() ? note->getBelow<Text>()->text() : "");
    EXPECT_THAT(said, testing::ElementsAre("", "", "and 1 more", "and 2 more", "and 3 more", "and 5 more"));
}

TEST_F(PacksTest, APackIsPaidOnceAfterAQuestionAndStaysTaken) {
    set(COINS, 1000);
    openRange();
    take(0);  // the first day brings a present
    EXPECT_EQ(valueOf(COINS), 1000);
    EXPECT_FALSE(pack(0).findBelow("ButtonRefill")->active());
    driver.press(pack(0));
    driver.wait(0.1);
    EXPECT_EQ(textOf("GenericMessage"), "Already collected");
    take(1);
    press("ConfirmPayment(Clone)/Panel/ButtonClose");
    EXPECT_EQ(valueOf(COINS), 1000);
    driver.wait(0.5);
    take(1);
    press("ButtonCancel");
    const int left = valueOf(COINS);
    EXPECT_LT(left, 1000);

    const std::vector<int> today{valueOf(BOOSTER_PACK_1_INDEX), valueOf(BOOSTER_PACK_2_INDEX)};
    GameStage later({.player = engine.writable});
    EXPECT_EQ(later.valueOf(COINS), left);
    EXPECT_EQ(later.valueOf(BOOSTER_PACK_1_INDEX), today[0]);
    EXPECT_LT(today[0], 0);
    nextDay();
    EXPECT_GE(valueOf(BOOSTER_PACK_1_INDEX), 0);
    EXPECT_FALSE(game().whiteboard.HaveData(FREE_BOOSTER_INDEX))
        << "presents come after two days, then after five";
}

TEST_F(PacksTest, PresentsComeAfterTwoDaysThenAfterFiveAndSoonAfterALongAbsence) {
    openRange();
    std::string seen = "1";
    for (const int later : {1, 1, 1, 1, 1, 1, 1, 1, 1, 20, 1, 1}) {
        nextDay(later);
        seen += game().whiteboard.HaveData(FREE_BOOSTER_INDEX) ? '1' : '0';
    }
    EXPECT_EQ(seen, "1010000101010");
}

TEST_F(PacksTest, AClockThatRanAheadKeepsNobodyWaiting) {
    openRange();
    nextDay(100);
    nextDay();
    ASSERT_TRUE(game().whiteboard.HaveData(FREE_BOOSTER_INDEX));
    take(0);
    nextDay(-101);
    std::string seen;
    for (int day = 0; day < 7; ++day, nextDay())
        seen += game().whiteboard.HaveData(FREE_BOOSTER_INDEX) ? '1' : '0';
    EXPECT_EQ(seen, "0000010");
}

TEST_F(PacksTest, WhoHasTooLittleKeepsWhatHeHas) {
    set(COINS, 10);
    openRange();
    take(1);
    press("ButtonCancel");
    EXPECT_EQ(valueOf(COINS), 10);
    EXPECT_GE(valueOf(BOOSTER_PACK_1_INDEX), 0);
    driver.wait(1);
    EXPECT_GT(driver.need("ShopV3(Clone)").getBelow<ScrollView>()->normalisedPosition().x, 0.8f)
        << "there is gold at the other end";
}

TEST_F(PacksTest, PointsOfChallengesPayPacksOnceThereAreChallenges) {
    auto& packs = *game().feature<ChallengePacks>();
    set(CHALLENGE_POINTS, 1000);
    EXPECT_FALSE(packs.suggested());
    packs.Unlocked = [] { return true; };
    const auto first = packs.suggested();
    ASSERT_TRUE(first);
    const int price = packs.packOf(*first)->ChallengePoints;
    for (const WhiteboardPredefinedId key : ChallengePacks::keys)
        EXPECT_LE(packs.packOf(key)->ChallengePoints, price);
    EXPECT_TRUE(packs.buy(*first));
    EXPECT_EQ(valueOf(CHALLENGE_POINTS), 1000 - price);
    EXPECT_FALSE(packs.buy(*first));
    set(CHALLENGE_POINTS, 0);
    EXPECT_FALSE(packs.buy(*packs.suggested()));
    set(CHALLENGE_POINTS, 1000);
    EXPECT_TRUE(packs.buy(*packs.suggested()));
    EXPECT_FALSE(packs.suggested());
    nextDay();
    EXPECT_TRUE(packs.suggested());
}

// The popup before a level offers a pack. Meanwhile the shop was open over the popup, and has drawn
// new packs.
TEST_F(PacksTest, APackThatIsGoneIsNotExchangedForAnotherOne) {
    game().feature<ChallengePacks>()->Unlocked = [] { return true; };
    set(CHALLENGE_POINTS, 1000);
    unlockBoosters();
    IntroLevelPopup popup(game());
    popup.Show(CoreGameType::Regular, false);
    driver.wait(0.5);
    const int first = valueOf(CHALLENGE_BOOSTER_INDEX);
    set(CHALLENGE_BOOSTER_INDEX, valueOf(CHALLENGE_BOOSTER_INDEX_SECOND));
    set(CHALLENGE_BOOSTER_INDEX_SECOND, first);
    const auto take = [&] {
        driver.press(*driver.need("ChallengeHolder").findBelow("ButtonRefill"));
        driver.wait(0.5);
    };
    take();
    EXPECT_EQ(valueOf(CHALLENGE_POINTS), 1000) << "one sees it first";
    take();
    EXPECT_LT(valueOf(CHALLENGE_POINTS), 1000);
}

TEST_F(PacksTest, WhoHasTooFewPointsIsToldWhereTheyComeFrom) {
    constexpr std::string_view card =
        "ShopV3(Clone)/Panel/Ground/MiniScroll/Golds1/Lower/Challenge(Clone)/ButtonRefill";
    game().feature<ChallengePacks>()->Unlocked = [] { return true; };
    game().popups.OpenBankPopup();
    driver.wait(0.5);
    press(card);
    EXPECT_TRUE(shown("ChallengeGuide2(Clone)"));
    press("ChallengeGuide2(Clone)/Panel/ButtonClose");
    set(CHALLENGE_POINTS, 1000);
    press(card);
    driver.wait(3);
    EXPECT_LT(valueOf(CHALLENGE_POINTS), 1000);
    set(CHALLENGE_BOOSTER_INDEX, -1);
    set(CHALLENGE_BOOSTER_INDEX_SECOND, -1);
    nextDay();
    EXPECT_TRUE(shown(card)) << "packs of a new day come while one looks";
}

}  // namespace
