#pragma once

#include "app/Whiteboard.h"

// Takes gold for what prices itself.
class PaymentSystem {
public:
    PaymentSystem(Whiteboard& whiteboard, std::function<void()> save)
        : m_whiteboard(whiteboard), m_save(std::move(save)) {}
    bool Pay(int gold);  // false, and the player is led to the shop, when there isn't enough

private:
    Whiteboard& m_whiteboard;
    std::function<void()> m_save;
};
