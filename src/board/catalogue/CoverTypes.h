#pragma once

#include "catalogue/PieceTypes.h"

// Covers over tiles, and layers under them.
// clang-format off
#define COVER_PIECES(value) \
    value(BUBBLE_1, 103) value(BUBBLE_2, 104) value(BUBBLE_3, 105) value(CAGE, 106) value(ICE, 107) \
    value(EXPENDING_BLOCKER, 125) value(DOUBLE_CAGE, 140) value(TRIPPLE_CAGE, 141) value(ICE_2_HIT, 155) \
    value(CAGE_FLIPPED, 156) value(BUBBLE_GOAL, 301) value(CONVEYOR, 303) value(COBWEB, 304) \
    value(PORTAL, 305) value(BLANKET, 541)
// clang-format on
inline namespace PieceTypes {
COVER_PIECES(PIECE_TYPE)
}
