#pragma once

#include "player/Purse.h"

// Takes gold at a price that the caller names. A player who has too little is led to where he can get more.
class PaymentSystem {
public:
    PaymentSystem(Purse& purse, std::function<void()> openBank)
        : m_purse(purse), m_openBank(std::move(openBank)) {}
    bool Pay(int gold, const Reason& why);  // false when there isn't enough

private:
    Purse& m_purse;
    std::function<void()> m_openBank;
};
