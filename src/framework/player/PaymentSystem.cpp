#include "player/PaymentSystem.h"

bool PaymentSystem::Pay(int gold, const Reason& why) {
    const bool paid = m_purse.move({{WhiteboardPredefinedId::COINS, -gold}}, {.why = why, .price = gold});
    if (!paid) m_openBank();
    return paid;
}
