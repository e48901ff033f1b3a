#pragma once

#include "player/WhiteboardPredefinedId.h"

// Levels, and lives.
// clang-format off
#define LEVEL_IDS(value) \
    value(LEVEL_REPLAYS, 2) value(MOVES, 3) value(COINS_REWARD, 6) value(LIFE_REGAIN_START_TIME, 8) \
    value(NEXT_LIVE_TIME, 25) value(GAME_ATTEMPT, 30) value(LEVEL_FINISHED, 45) \
    value(LEVEL_START_TIME, 46) value(INFINITIVE_LIVES_TIMEOUT, 48) value(STARS_REWARD, 72) \
    value(CONVERSION_ROTATION_GROUP, 89)
// clang-format on
inline namespace WhiteboardIds {
LEVEL_IDS(WHITEBOARD_ID)
}
