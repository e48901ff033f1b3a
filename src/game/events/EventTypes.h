#pragma once

#include "data/NamedEnum.h"

// clang-format off
#define EVENT_TYPES(value) \
    value(INFINITE_LIVES, 0) value(WIN_STREAK, 1) value(BOOSTER, 2) value(SEGMENTED_SPECIAL_OFFER, 3) \
    value(GLOBAL_SPECIAL_OFFER, 4) value(LEGENDARY_ARENA, 5) value(RAINBOW, 6) value(HOLIDAY_SKIN, 7) \
    value(CLUB_EVENT, 8) value(INFINITE_LIVES_20_MARKS, 9) value(RELIC_HUNTER, 10) value(FLOWER, 11) \
    value(VESPER_CAVERN, 12) value(VESPER_SEA, 13) value(SEASHELL, 14) value(HAPPY_HOUR, 15) value(UNDEFINED, 16)
#define EVENT_PLACES(value) \
    value(INTRO_LEVEL_POPUP, 0) value(RETRY_POPUP, 1) value(WIN_POPUP, 2) value(OUT_OF_MOVE_TIME, 3) \
    value(UNDEFINED, 4)
#define SCORE_RELICS(value) value(Epic, 0) value(Gold, 1) value(Silver, 2) value(Wood, 3)
// clang-format on
NAMED_ENUM(EventType, int, EVENT_TYPES)
// The popups of a level that show how far the player is in an event.
NAMED_ENUM(UIEVentsPopups, int, EVENT_PLACES)
NAMED_ENUM(ScoreRelic, int, SCORE_RELICS)
