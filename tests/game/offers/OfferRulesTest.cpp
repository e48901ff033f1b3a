// Who may buy which offer, and for how long.

#include "offers/OfferRules.h"
#include "TemporaryFolder.h"
#include "device/CrashReports.h"
#include "offers/OfferCache.h"
#include "player/ids/ShopIds.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum SpecialOffer::OfferType;
using enum WhiteboardPredefinedId;

constexpr int now = 1'800'000'000, hour = 3600, day = 24 * hour, always = 1'000'000;

SpecialOffer offer(SpecialOffer::OfferType type, std::string id) {
    SpecialOffer made;
    made.Offertype = type;
    made.name = made.backOfficeID = std::move(id);
    made.buy_times = 1;
    made.conversion.levelMax = made.segment.daysFromRegistrationMax = always;
    made.segment.lastDepositAmountMax = made.segment.maxDepositAmountMax =
        made.segment.lastMedian5DepositsMax = always;
    return made;
}
SpecialOffer lasting(SpecialOffer made, int duration, int rest = 0) {
    made.conversion.durationSec = duration;
    made.conversion.coolDownSec = rest;
    return made;
}
SpecialOffer sold(SpecialOffer made, EventType event, std::string name) {
    made.eventType = static_cast<int>(event);
    made.name = std::move(name);
    made.segment.lastDepositDaysAgoMax = always;
    return made;
}

class OfferRulesTest : public testing::Test {
protected:
    std::vector<std::string> shop(int time = now) {
        look(time);
        return names(rules->getShopSpecialOffers());
    }
    std::vector<std::string> popup(int time = now) {
        look(time);
        return names(rules->getStandAloneSpecialOffers());
    }
    void begin(std::vector<SpecialOffer> list, std::vector<OfferRules::Deposit> deposits = {}) {
        offers = std::move(list);
        rules.emplace(offers, player);
        rules->SetDeposits(std::move(deposits));
    }
    void look(int time) { rules->look({time, 10, 60, event}); }
    static std::vector<std::string> names(const OfferRules::List& list) {
        std::vector<std::string> all;
        for (const SpecialOffer* each : list) all.push_back(each->backOfficeID);
        return all;
    }
    void buy(std::string_view id) { rules->bought(*rules->find(id)); }

    TemporaryFolder folder;
    LocalCrashReports crashes{folder / "crashes"};
    Whiteboard player{folder.path(), crashes};
    std::vector<SpecialOffer> offers;
    std::optional<OfferRules> rules;
    std::optional<OfferRules::SellingEvent> event;
};

TEST_F(OfferRulesTest, AnOfferRunsRestsAndRunsAgain) {
    begin({lasting(offer(CONVERSION, "chest"), 2 * hour, 3 * hour)});
    struct At {
        int time;
        bool offered;
        int changes;
    };
    for (const At& at :
        {At{0, true, 2 * hour}, At{2 * hour - 1, true, 2 * hour}, At{2 * hour, false, 5 * hour},
            At{5 * hour - 1, false, 5 * hour}, At{6 * hour, true, 8 * hour}}) {
        SCOPED_TRACE(at.time);
        EXPECT_EQ(shop(now + at.time).size(), at.offered ? 1u : 0u);
        EXPECT_EQ(rules->nextChange(), now + at.changes);
    }
}

TEST_F(OfferRulesTest, AClockThatRanAheadMakesNoneLonger) {
    begin({lasting(offer(CONVERSION, "chest"), 2 * hour, 3 * hour)});
    EXPECT_EQ(shop(now + 300 * day).size(), 1u);
    EXPECT_EQ(shop().size(), 1u);
    EXPECT_EQ(rules->nextChange(), now + 2 * hour);

    SpecialOffer coins = lasting(offer(PERSONAL, "coins"), 0, 3 * hour);
    coins.segmentDesc = "Out of coins";
    begin({coins});
    look(now + 300 * day);
    buy("coins");
    look(now);
    EXPECT_FALSE(rules->getOutOfMoveSpecialOffer(now + 3 * hour));
    EXPECT_TRUE(rules->getOutOfMoveSpecialOffer(now + 4 * hour));

    const SpecialOffer weekend = offer(SEGMENTED, "weekend");
    OfferCache shown(folder.path(), player);
    for (const int time : {now + 300 * day, now})
        EXPECT_EQ(shown.verify({{&weekend, time + day}}, time).size(), 1u);
    EXPECT_EQ(shown.endOf(weekend), now + day);
}

TEST_F(OfferRulesTest, AQuestsOfferComesBeforeThatOfAWeekend) {
    SpecialOffer quest = lasting(offer(PERSONAL, "quest"), day);
    quest.segment.blockedByQuestId = 310010;
    player.GetData(LAST_COMPLETED_QUEST_ID)->SetValue(310010);
    event = {EventType::SEGMENTED_SPECIAL_OFFER, "weekend", now + 3 * day};
    begin({quest, sold(offer(SEGMENTED, "weekend"), EventType::SEGMENTED_SPECIAL_OFFER, "weekend")});
    EXPECT_THAT(popup(), ElementsAre("quest", "weekend"));
    EXPECT_THAT(popup(now + day), ElementsAre("weekend"));
}

TEST_F(OfferRulesTest, NoneBeginsWhileNobodyCanSeeIt) {
    SpecialOffer starter = lasting(offer(PERSONAL, "starter"), 100);
    starter.name = "Starter pack";
    begin({starter});
    rules->look({.now = now, .daysFromRegistration = 10, .maxLevel = 60, .sells = false});
    EXPECT_THAT(names(rules->getShopSpecialOffers()), IsEmpty());
    EXPECT_THAT(shop(now + 1000), ElementsAre("starter"));
}

TEST_F(OfferRulesTest, ThoseOfAGroupTakeTurns) {
    std::vector<SpecialOffer> group;
    for (const int order : {1, 2, 3}) {
        group.push_back(lasting(offer(CONVERSION_ROTATION, std::to_string(order)), hour, hour));
        group.back().conversion.orderInRotationGroup = order;
    }
    begin(group);
    for (const char* expected : {"1", "2", "3", "1"}) {
        static int time = now;
        EXPECT_THAT(shop(time), ElementsAre(expected));
        EXPECT_THAT(shop(time + hour), IsEmpty());
        time += 2 * hour;
    }
}

TEST_F(OfferRulesTest, WhoHasBoughtSomethingNoLongerGetsWhatIsForBeginners) {
    SpecialOffer starter = lasting(offer(PERSONAL, "starter"), 3 * day);
    starter.name = "Starter pack";
    begin({starter, lasting(offer(CONVERSION, "chest"), day)});
    EXPECT_THAT(shop(), ElementsAre("chest", "starter"));
    EXPECT_THAT(shop(now + 3 * day), ElementsAre("chest")) << "once for each player";
    buy("chest");
    EXPECT_THAT(shop(now + 3 * day), IsEmpty());
    EXPECT_THAT(popup(), IsEmpty());
}

TEST_F(OfferRulesTest, AnEventSellsToThosesWhomItsOffersAreFor) {
    SpecialOffer small = sold(offer(GLOBAL, "small"), EventType::GLOBAL_SPECIAL_OFFER, "lights");
    small.segment.lastMedian5DepositsMax = 5;
    small.conversion.levelMax = 20;
    SpecialOffer large = small;
    large.backOfficeID = "large";
    large.segment.lastMedian5DepositsMin = 5.01f;
    large.segment.lastMedian5DepositsMax = always;
    const SpecialOffer other = sold(offer(GLOBAL, "other"), EventType::GLOBAL_SPECIAL_OFFER, "flowers");
    event = {EventType::GLOBAL_SPECIAL_OFFER, "lights", now + hour};
    begin({small, large, other});
    player.GetData(CURRENT_LEVEL)->SetValue(15);
    EXPECT_THAT(popup(), ElementsAre("small", "large")) << "by the level";
    begin({small, large, other}, {{now - day, 2}, {now - 2 * day, 4}, {now - 3 * day, 6}});
    EXPECT_THAT(popup(), ElementsAre("small"));
    // Only the newest five purchases count.
    begin({small, large, other},
        {{now - 9 * day, 99}, {now - 1, 9}, {now - 2, 9}, {now - 3, 9}, {now - 4, 9}, {now - 5, 9}});
    EXPECT_THAT(popup(), ElementsAre("large"));
    EXPECT_EQ(rules->GetMaxDepositAmount(), 99);
    event.reset();
    EXPECT_THAT(popup(), IsEmpty());
}

TEST_F(OfferRulesTest, HalvesGoTogetherAndComeBackWithTheNextEvent) {
    SpecialOffer first = sold(offer(DOUBLE_OFFER, "700041"), EventType::GLOBAL_SPECIAL_OFFER, "two");
    first.type_extra = "Extra value";
    const SpecialOffer second = sold(offer(DOUBLE_OFFER, "700042"), EventType::GLOBAL_SPECIAL_OFFER, "two");
    event = {EventType::GLOBAL_SPECIAL_OFFER, "two", now + hour};
    begin({first, second});
    EXPECT_EQ(popup().size(), 2u);
    buy("700041");
    EXPECT_EQ(popup().size(), 2u);
    // At the next start the server tells the game that the first half was bought. Other offers must not take
    // the player for a paying one because of this purchase.
    rules->SetDeposits({{now, 3, "700041"}});
    EXPECT_EQ(popup().size(), 2u);
    EXPECT_EQ(player.valueOf(DEPOSITS_AMOUNT), 0);
    buy("700042");
    EXPECT_THAT(popup(), IsEmpty());
    event->ends += 7 * day;
    EXPECT_EQ(popup(now + 7 * day).size(), 2u);
}

TEST_F(OfferRulesTest, WhatIsSoldOutStaysSoWhenAnotherEventComesBetween) {
    const SpecialOffer weekend = sold(offer(SEGMENTED, "weekend"), EventType::SEGMENTED_SPECIAL_OFFER, "sun");
    const SpecialOffer lights = sold(offer(GLOBAL, "lights"), EventType::GLOBAL_SPECIAL_OFFER, "lights");
    const OfferRules::SellingEvent longer{EventType::SEGMENTED_SPECIAL_OFFER, "sun", now + 3 * day};
    const OfferRules::SellingEvent shorter{EventType::GLOBAL_SPECIAL_OFFER, "lights", now + day};
    event = longer;
    begin({weekend, lights});
    EXPECT_THAT(popup(), ElementsAre("weekend"));
    buy("weekend");
    EXPECT_THAT(popup(), IsEmpty());
    event = shorter;
    EXPECT_THAT(popup(), ElementsAre("lights"));
    event = longer;
    EXPECT_THAT(popup(now + day), IsEmpty());
}

TEST_F(OfferRulesTest, AQuestBringsItsOfferUntilItIsOverOrANewerOneComes) {
    std::vector<SpecialOffer> list;
    for (const int quest : {310010, 310020, 410010}) {
        list.push_back(lasting(offer(PERSONAL, std::to_string(quest)), day));
        list.back().segment.blockedByQuestId = quest;
    }
    begin(list);
    const WhiteboardEntry last = player.GetData(LAST_COMPLETED_QUEST_ID);
    last->SetValue(310010);
    EXPECT_THAT(popup(), ElementsAre("310010"));
    last->SetValue(310030);
    EXPECT_THAT(popup(now + hour), ElementsAre("310020"));
    EXPECT_FALSE(player.HaveData("P310010Started"));
    EXPECT_THAT(popup(now + hour + day), IsEmpty());
    EXPECT_THAT(popup(now + 2 * day), IsEmpty()) << "it doesn't come back";
    last->SetValue(410010);
    EXPECT_THAT(popup(now + 2 * day), ElementsAre("410010"));
    buy("410010");
    EXPECT_THAT(popup(now + 2 * day), IsEmpty());
}

}  // namespace
