#pragma once

#include "data/FileMap.h"
#include "player/PurchaseItem.h"
#include "player/Purse.h"

// Sells boosters, pickaxes and new lives for gold.
class PurchaseManager : public Tracked {
public:
    struct Sold {
        PurchaseItem item;
        std::string_view cost;  // the item's name in the list of costs
        int amount;
        WhiteboardPredefinedId id;      // what the amount is added to
        std::string_view product = {};  // its name in reports, where `Good.cpp` has none
    };
    static std::span<const Sold> soldItems();

    // The keys of `costs` are the names in `BalanceNames`.
    PurchaseManager(Whiteboard& whiteboard, Purse& purse, const FileMap<std::string, int>& costs);

    [[nodiscard]] int getItemCost(PurchaseItem item) const;  // 0, and logged, when it isn't sold
    [[nodiscard]] bool purchaseAvailable(PurchaseItem item, int count = 1) const;
    // Buys an item for gold. Returns false, and changes nothing, when the player can't pay.
    bool Purchase(PurchaseItem item, int count = 1);
    // Refills lives or lanterns: adds the missing ones. The price doesn't depend on how many are missing.
    bool Refill(PurchaseItem item, int missing, const Reason& why);

private:
    struct PurchaseData {
        std::string ProductId;
        int Amount = 0;
        int Cost = 0;
        WhiteboardPredefinedId Id = WhiteboardPredefinedId::NONE;  // what the amount is added to
    };
    bool sell(const PurchaseData& bought, int count, int brings, const Reason& why);

    FileMap<PurchaseItem, PurchaseData> m_purchaseDataDic;
    Purse& m_purse;
    WhiteboardEntry m_coinsData;
};
