#include "elements/Elements.h"
#include "pieces/Piece.h"
#include "pieces/PieceFactory.h"

using enum EPieceType;

void addPlainPieces(PieceFactory& factory) {
    for (EPieceType type : {
             GROUP_STATIC_GOAL,
             OBJECTIVE,
             COIN,
             MULTI_SLOT_STATIC_COLOR_OBJECTIVE,
             MULTI_SLOT_STATIC_OBJECTIVE,
             MULTI_TANK_STATIC_BLOCK_OBJECTIVE,
             LEGENDARY_POINTS,
             REMOVABLE_OBJECTIVE,
             LOCK_UNLOCK_BLOCK_GOAL,
             HIVE_GOAL,
             CRYSTAL_GOAL,
             BANANA_GOAL,
             HULA_DOLL_GOAL,
             CHARGED_TILE_GOAL,  // what goals show and collect
             // Blockers.
             STATE_CHANGING_FALLING,
             ACORN_1,
             ACORN_2,
             PINAPPLE,
             SNAKE,
             DOUBLE_HIT_POWERUP_BLOCKER_1,
             DOUBLE_HIT_POWERUP_BLOCKER_2,
             DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1,
             DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2,
             STATIC_BLOCK_1,
             STATIC_BLOCK_2,
             STATIC_BLOCK_3,
             STATIC_BLOCK_4_HIT_1,
             STATIC_BLOCK_4_HIT_2,
             STATIC_BLOCK_4_HIT_3,
             STATIC_BLOCK_4_HIT_4,
             STATE_CHANGING_STATIC,
             SINGLE_PACKAGE_1,
             SINGLE_PACKAGE_2,
         })
        factory.add(type, makePiece<Piece>);
}
