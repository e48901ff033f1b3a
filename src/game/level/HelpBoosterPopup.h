#pragma once

#include "player/PurchaseItem.h"
#include "ui/IPopup.h"

struct HelpBoosterPopupResultEventArg {
    enum class Action { Use, Close } action;
};

// After a lost level, recommends a booster that the player has.
class HelpBoosterPopup : public IPopup {
public:
    using IPopup::IPopup;
    void Show(PurchaseItem item);
    [[nodiscard]] PurchaseItem getPurchaseItem() const { return m_purchaseItem; }
    [[nodiscard]] static std::string_view getUIAssetNameByType(PurchaseItem item);

    Event<const HelpBoosterPopupResultEventArg&> OnResult;

private:
    PurchaseItem m_purchaseItem = PurchaseItem::UNDEFINED;
};
