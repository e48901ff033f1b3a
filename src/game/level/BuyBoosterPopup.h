#pragma once

#include "player/PurchaseItem.h"
#include "ui/IPopup.h"

class BoosterButton;
class PurchaseManager;

struct BuyBoosterPopupResultEventArg {
    enum class Action { Bank, Purchase, Close } action;  // Bank: to where gold is to be had
};

// Sells three of one booster.
class BuyBoosterPopup : public IPopup {
public:
    BuyBoosterPopup(AssetManager& assets, PurchaseManager& purchases)
        : IPopup(assets), m_purchaseManager(purchases) {}
    void Show(PurchaseItem item, BoosterButton* button = nullptr);
    [[nodiscard]] PurchaseItem getPurchaseItem() const { return m_purchaseItem; }
    [[nodiscard]] BoosterButton* getBoosterButton() const { return m_boosterButton; }
    [[nodiscard]] static std::string_view getUIAssetNameByType(PurchaseItem item);

    Event<const BuyBoosterPopupResultEventArg&> OnResult;

private:
    PurchaseManager& m_purchaseManager;
    PurchaseItem m_purchaseItem = PurchaseItem::UNDEFINED;
    BoosterButton* m_boosterButton = nullptr;
};
