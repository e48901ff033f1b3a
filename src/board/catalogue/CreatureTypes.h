#pragma once

#include "catalogue/PieceTypes.h"

// Animals, and the things that they live in or on.
// clang-format off
#define CREATURE_PIECES(value) \
    value(SNAKE, 528) value(SNAIL_RED, 552) value(SNAIL_BLUE, 553) value(SNAIL_GREEN, 554) \
    value(SNAIL_YELLOW, 555) value(SNAIL_PURPLE, 556) value(SNAIL_ORANGE, 557) value(SAND, 558) \
    value(CRAB, 559) value(SEASHELL, 560) value(CRAB_GOAL, 561) value(SEASHELL_GOAL, 562) value(BEE, 563) \
    value(HIVE, 564) value(HIVE_GOAL, 565) value(BANANA_CLUSTER, 587) value(BANANA_CREATOR, 588) \
    value(BANANA_GOAL, 589) value(HULA_DOLL, 621) value(HULA_DOLL_GOAL, 622)
// clang-format on
inline namespace PieceTypes {
CREATURE_PIECES(PIECE_TYPE)
}
