#include "shop/PurchaseItemCost.h"

#include "app/Game.h"
#include "shop/PurchaseManager.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

void PurchaseItemCost::wake() {
    Text* text = object().get<Text>();
    const Game* game = Game::instance;
    if (!text || !game || !game->purchaseManager) return;
    text->setText(purchaseItem == PurchaseItem::UNDEFINED
                      ? L::t("Undefined")
                      : std::to_string(game->purchaseManager->getItemCost(purchaseItem)));
}
