#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "fwd.h"
#include "view/IDraw.h"

#include <functional>

// Darkens the board, except for the cells that a tutorial or a chibi shows to the player.
class Darkening {
public:
    explicit Darkening(Quorb::Board& board) : m_board(board) {}

    [[nodiscard]] bool isDarkened() const { return m_darkenState; }
    void DarkenAllSlotsExclude(std::span<const Vec2> cells);
    void DarkenAllSlotsExclude(EPieceType tutorialType);
    void changeColorAllSlotsExclude(Slots slots, Quorb::Colors color);
    void RestoreSlotsColor();

private:
    void changeColorExcept(const std::function<bool(const Slot&)>& isExcluded, Quorb::Colors color);
    void defaultColorForTutorialType(EPieceType type);

    Quorb::Board& m_board;
    bool m_darkenState = false;
};
