#pragma once

#include "player/Whiteboard.h"

// Takes gold for what prices itself. Whoever has too little is led to where gold is to be had.
class PaymentSystem {
public:
    PaymentSystem(Whiteboard& whiteboard, std::function<void()> save, std::function<void()> openBank)
        : m_whiteboard(whiteboard), m_save(std::move(save)), m_openBank(std::move(openBank)) {}
    bool Pay(int gold);  // false when there isn't enough

private:
    Whiteboard& m_whiteboard;
    std::function<void()> m_save, m_openBank;
};
