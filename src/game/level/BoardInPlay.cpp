#include "level/BoardInPlay.h"

#include "Board.h"
#include "level/LevelManager.h"

Quorb::Board* boardInPlay(Scene& scene) {
    const LevelManager* level = LevelManager::of(scene);
    Quorb::Board* const board = level ? level->board() : nullptr;
    return board && !board->ending().m_isGameFinished ? board : nullptr;
}
