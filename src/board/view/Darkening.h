#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "fwd.h"
#include "view/IDraw.h"

// Darkens the board but for what a tutorial or a chibi wants looked at.
class Darkening {
public:
    explicit Darkening(Quorb::Board& board) : board_(board) {}

    [[nodiscard]] bool isDarkened() const { return darkened_; }
    void DarkenAllSlotsExclude(std::span<const Vec2> cells);
    void DarkenAllSlotsExclude(EPieceType tutorialType);
    void changeColorAllSlotsExclude(Slots slots, Quorb::Colors color);
    void RestoreSlotsColor();

private:
    Quorb::Board& board_;
    bool darkened_ = false;
};
