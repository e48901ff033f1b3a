#include "player/PaymentSystem.h"

bool PaymentSystem::Pay(int gold) {
    const WhiteboardEntry coins = m_whiteboard.GetData(WhiteboardPredefinedId::COINS);
    if (coins->Value() < gold) {
        m_openBank();
        return false;
    }
    coins->add(-std::int64_t{gold});
    m_save();
    return true;
}
