#include "shop/PaymentSystem.h"

#include "ui/PopupsManager.h"

bool PaymentSystem::Pay(int gold) {
    const WhiteboardEntry coins = m_whiteboard.GetData(WhiteboardPredefinedId::COINS);
    if (coins->Value() < gold) {
        PopupsManager::OpenBankPopup();
        return false;
    }
    coins->add(-std::int64_t{gold});
    m_save();
    return true;
}
