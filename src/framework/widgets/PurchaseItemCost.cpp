#include "widgets/PurchaseItemCost.h"

#include "player/PlayerState.h"
#include "ui/Text.h"
#include "widgets/LocalizationManager.h"

void PurchaseItemCost::wake() {
    Text* text = object().get<Text>();
    const PurchaseManager* shop = scene().shared<PlayerState>().purchaseManager.get();
    if (!text || !shop) return;
    text->setText(purchaseItem == PurchaseItem::UNDEFINED ? L::t("Undefined")
                                                          : std::to_string(shop->getItemCost(purchaseItem)));
}
