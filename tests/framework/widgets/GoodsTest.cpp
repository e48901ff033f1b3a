/*
 * Checks how an amount of a good is written, in the brief form and in the spelled-out one.
 */
#include "widgets/Goods.h"
#include "player/ids/BoosterIds.h"

#include <gtest/gtest.h>

using enum WhiteboardPredefinedId;

namespace {

TEST(Goods, AmountsReadAlikeEverywhere) {
    struct Case {
        WhiteboardPredefinedId good;
        int amount;
        std::string_view brief, spelledOut;
    };
    // Infinite goods are counted in minutes. Only whole hours change the unit: 60 becomes "1h",
    // but 90 stays "90m", and 1440 is "24h" rather than a day.
    for (const Case& each : {Case{COINS, 12500, "12 500", "12 500"}, Case{PICKAXE_COUNT, 2, "x2", "x2"},
             Case{INFINITIVE_LIVES, 30, "30m", "30 min"}, Case{INFINITIVE_LIVES, 60, "1h", "1 hour"},
             Case{INFINITIVE_LIVES, 90, "90m", "90 min"}, Case{INFINITIVE_LIVES, 1440, "24h", "24 hours"},
             Case{INFINITE_BOOSTER_BOMB, 120, "2h", "2 hours"}, Case{IMMIDIATE_MOVES_COUNT, 3, "+3", "+3"}}) {
        EXPECT_EQ(Goods::amountText(each.good, each.amount), each.brief);
        EXPECT_EQ(Goods::amountText(each.good, each.amount, Goods::spelledOut), each.spelledOut);
    }
}

}  // namespace
