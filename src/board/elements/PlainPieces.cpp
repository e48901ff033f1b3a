#include "elements/Elements.h"
#include "pieces/Piece.h"
#include "pieces/PieceFactory.h"

using enum EPieceType;

void addPlainPieces(PieceFactory& factory) {
    for (EPieceType type : {
             GROUP_STATIC_GOAL, OBJECTIVE, COIN, MULTI_SLOT_STATIC_COLOR_OBJECTIVE,
             MULTI_SLOT_STATIC_OBJECTIVE, MULTI_TANK_STATIC_BLOCK_OBJECTIVE, LEGENDARY_POINTS,
             REMOVABLE_OBJECTIVE, LOCK_UNLOCK_BLOCK_GOAL, HIVE_GOAL, CRYSTAL_GOAL, BANANA_GOAL,
             HULA_DOLL_GOAL, CHARGED_TILE_GOAL,                              // what goals show and collect
             CAGE, CAGE_FLIPPED, DOUBLE_CAGE, TRIPPLE_CAGE, ICE, ICE_2_HIT,  // covers
             STATE_CHANGING_FALLING, ACORN_1, ACORN_2, PINAPPLE, SNAKE,      // blockers
         })
        factory.add(type, makePiece<Piece>);
}
