#include "player/Good.h"

#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "data/RecordNumber.h"

#include <gtest/gtest.h>

#include <set>

namespace {

TEST(Good, ServersAndPlayersKnowNumbersAndOrders) {
    const auto listed = [](int Good::Places::*place) {
        std::string numbers;
        for (const Good* good : goodsInOrder(place))
            if (good->places.*place != Good::Places::last) numbers += fmt::format("{} ", good->product);
        return numbers;
    };
    EXPECT_EQ(listed(&Good::Places::told), "1 6 4 5 7 104 47 48 46 50 51 49 ");
    EXPECT_EQ(listed(&Good::Places::shown), "6 4 5 7 53 104 48 50 51 49 47 46 ");
}

TEST(Good, EachHasItsOwnNumberAndNamesWhatThereIs) {
    std::set<std::string_view> products;
    BankPrice pack;
    DayRewardData::DayReward chapter;
    for (const Good& good : allGoods()) {
        EXPECT_TRUE(good.product.empty() || products.insert(good.product).second) << good.product;
        EXPECT_EQ(numberNamed(pack, good.pack.number) != nullptr, !good.pack.number.empty())
            << good.pack.number;
        EXPECT_EQ(numberNamed(chapter, good.chapter) != nullptr, !good.chapter.empty()) << good.chapter;
    }
    EXPECT_EQ(goodOf(WhiteboardPredefinedId::STARS).id, WhiteboardPredefinedId::NONE);
}

}  // namespace
