#pragma once

#include "data/NamedEnum.h"

// Things that are sold for gold at a fixed price.
#define PURCHASE_ITEMS(value)                                                                                \
    value(UNDEFINED, 0) value(PREGAME_BOOSTER_TWO_SMALL_BOMBS_X3, 1)                                         \
        value(PREGAME_BOOSTER_CHARGED_CHIBI_X3, 2) value(PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3, 3)            \
            value(PICKAXE, 4) value(PICKAXE_X3, 5) value(REFILL_LIVES, 6) value(REFILL_FLOWERS, 7)           \
                value(REFILL_LANTERNS, 8)
NAMED_ENUM(PurchaseItem, int, PURCHASE_ITEMS)
