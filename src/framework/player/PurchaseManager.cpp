#include "player/PurchaseManager.h"

#include "base/Log.h"
#include "player/BalanceNames.h"
#include "player/Good.h"
#include "player/Reasons.h"
#include "player/ids/BoosterIds.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"

using enum WhiteboardPredefinedId;

namespace {

using B = BalanceNames;
using Item = PurchaseItem;
constexpr PurchaseManager::Sold items[] = {
    {Item::PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3, B::PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3, 3,
        PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT},
    {Item::PREGAME_BOOSTER_CHARGED_CHIBI_X3, B::PREGAME_BOOSTER_CHARGED_CHIBI_X3, 3,
        PREGAME_BOOSTER_CHARGED_CHIBI_COUNT},
    {Item::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3, B::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3, 3,
        PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT},
    {Item::PICKAXE, B::PICKAXE, 1, PICKAXE_COUNT},
    {Item::PICKAXE_X3, B::PICKAXE_X3, 3, PICKAXE_COUNT},
    {Item::REFILL_LIVES, B::REFILL_LIVES, 7, LIVES, "3"},
    {Item::REFILL_FLOWERS, B::REFILL_FLOWERS, 1, REFILL_FLOWERS, "-1"},
    {Item::REFILL_LANTERNS, B::REFILL_LANTERNS, 5, LANTERNS, "80"},
};

}  // namespace

std::span<const PurchaseManager::Sold> PurchaseManager::soldItems() { return items; }

PurchaseManager::PurchaseManager(Whiteboard& whiteboard, Purse& purse, const FileMap<std::string, int>& costs)
    : m_purse(purse), m_coinsData(whiteboard.GetData(COINS)) {
    for (const Sold& row : items) {
        const std::string_view product = row.product.empty() ? goodOf(row.id).product : row.product;
        if (const auto cost = costs.find(row.cost); cost != costs.end())
            m_purchaseDataDic[row.item] = {std::string(product), row.amount, cost->second, row.id};
        else
            logError("'{}' has no price, so it isn't sold", row.cost);
    }
}

int PurchaseManager::getItemCost(PurchaseItem item) const {
    const auto found = m_purchaseDataDic.find(item);
    if (found != m_purchaseDataDic.end()) return found->second.Cost;
    logError("Item {} not found in purchase manger data", enumName(item));
    return 0;
}

bool PurchaseManager::purchaseAvailable(PurchaseItem item, int count) const {
    const auto found = m_purchaseDataDic.find(item);
    return found != m_purchaseDataDic.end() &&
           m_coinsData->Value() >= std::int64_t{count} * found->second.Cost;
}

bool PurchaseManager::Purchase(PurchaseItem item, int count) {
    if (!purchaseAvailable(item, count)) return false;
    const PurchaseData& bought = m_purchaseDataDic.at(item);
    return sell(bought, count, withinValue(std::int64_t{count} * bought.Amount), Reasons::item);
}

bool PurchaseManager::Refill(PurchaseItem item, int missing, const Reason& why) {
    if (missing <= 0) return true;  // nothing is missing any more
    return purchaseAvailable(item) && sell(m_purchaseDataDic.at(item), 1, missing, why);
}

bool PurchaseManager::sell(const PurchaseData& bought, int count, int brings, const Reason& why) {
    const int cost = withinValue(std::int64_t{count} * bought.Cost);
    return m_purse.move({{COINS, -cost}, {bought.Id, brings}}, {.why = why,
                                                                   .product = bought.ProductId,
                                                                   .price = cost,
                                                                   .amount = brings,
                                                                   .of = std::string(enumName(bought.Id))});
}
