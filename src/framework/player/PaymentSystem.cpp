#include "player/PaymentSystem.h"

bool PaymentSystem::Pay(int gold) {
    const bool paid = m_purse.move({{WhiteboardPredefinedId::COINS, -gold}});
    if (!paid) m_openBank();
    return paid;
}
