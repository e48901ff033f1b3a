#pragma once

#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"

#include <algorithm>

// Every type, for tables that have a place for each.
#define PIECE_TYPES(value)                                                                                   \
    COMMON_PIECES(value)                                                                                     \
    FALLING_PIECES(value) CREATURE_PIECES(value) COVER_PIECES(value) BLOCK_PIECES(value) PIECE_BOUNDS(value)

#define PIECE_TYPE_NUMBER(name, number) number,
inline constexpr std::size_t pieceTypeCount = std::max({PIECE_TYPES(PIECE_TYPE_NUMBER)}) + 1;
