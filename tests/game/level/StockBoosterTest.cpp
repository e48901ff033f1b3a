#include "level/StockBooster.h"

#include <gmock/gmock.h>

namespace {

using testing::AllOf;
using testing::HasSubstr;

TEST(StockBoosterTest, AForgottenOrCopiedCellIsNamed) {
    EXPECT_THAT(faultsOf(stockBoosters()), testing::IsEmpty());

    using Spoil = void (*)(StockBooster&);
    const std::pair<Spoil, const char*> cases[] = {
        {[](StockBooster& row) { row.balanceName = {}; }, "lacks 'balanceName'"},
        {[](StockBooster& row) { row.buyPopup = stockBooster("01").buyPopup; },
            "'buyPopup' is that of another"},
        {[](StockBooster& row) { row.pieces = {}; }, "lacks 'pieces'"},
        {[](StockBooster& row) { row.infiniteEnd = {}; }, "lacks 'infiniteEnd'"},
        {[](StockBooster& row) { row.purchaseItem = PurchaseItem::REFILL_LIVES; }, "PurchaseManager.cpp"},
        {[](StockBooster& row) { row.infiniteID = row.infiniteEnd; }, "has no row in Good.cpp"},
        {[](StockBooster& row) {
             row = {.slot = row.slot,
                 .balanceName = row.balanceName,
                 .enabledId = row.enabledId,
                 .amountId = row.amountId,
                 .purchaseItem = row.purchaseItem,
                 .buyPopup = row.buyPopup,
                 .pieces = row.pieces};
         },
            "'pieces', and isn't 'chosenBeforeLevel'"},
    };
    for (const auto& [spoil, fault] : cases) {
        std::vector<StockBooster> spoilt = stockBoosters();
        spoil(spoilt[1]);
        EXPECT_THAT(
            faultsOf(spoilt), testing::ElementsAre(AllOf(HasSubstr("booster '02': "), HasSubstr(fault))));
    }
}

}  // namespace
