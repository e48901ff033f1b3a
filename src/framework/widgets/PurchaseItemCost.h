#pragma once

#include "data/Record.h"
#include "player/PurchaseItem.h"
#include "scene/Component.h"

// Writes the price of an item into the text beside it.
class PurchaseItemCost : public Component {
public:
    PurchaseItem purchaseItem = PurchaseItem::UNDEFINED;
    RECORD(PurchaseItemCost, purchaseItem)

protected:
    void wake() override;
};
