#pragma once

#include "Desk.h"
#include "screen/DeskBoard.h"

// Asks for the numbers that stand on the board: the order of crystals, and what rockets and blankets collect.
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
