#pragma once

#include "Desk.h"
#include "screen/DeskBoard.h"

// Lets the user change the numbers on the board: the order of crystals, and the goals of rockets
// and blankets.
class OrderPanel : public Tracked {
public:
    OrderPanel(const Desk& desk, LEMain& main, DeskBoard& board);

private:
    void open(const DeskBoard::Number& number);
    void apply();

    const Desk& m_desk;
    LEMain& m_main;
    DeskBoard::Number m_asked;
    EPieceType m_colour = EPieceType::UNKNOWN;
};
