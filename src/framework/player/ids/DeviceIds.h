/*
 * Declares further whiteboard keys as constants, from a list that WhiteboardPredefinedId.cpp also
 * puts into its table.
 */
#pragma once

#include "player/WhiteboardPredefinedId.h"

// The installation and its device.
// clang-format off
#define DEVICE_IDS(value) \
    value(PLAYER_ID_A, 26) value(PLAYER_ID_B, 27) value(PLAYER_ID_C, 28) value(PLAYER_ID_D, 29) \
    value(TRCOUNT, 31) value(SESSION, 32) value(REG, 33) value(HIDE_GET_MORE_FRIENDS_BUTTON, 34) \
    value(NOTIFICATION_PERMISSION, 40) value(SOUNDF_EFFECTS, 41) value(MUSIC, 42) value(LANGUAGE, 43) \
    value(LAST_COMING_BACK_TIME, 80) value(SYNC_UTC_TIME, 86) value(FB_CONNECTION_REWARD, 105) \
    value(DEBUG_SHOW_MAP_BUTTON, 106) value(UID, 114) value(LEVELPACKVERSION, 255) value(PGS_ID, 279) \
    value(PGS_PERMISSION_GRANTED, 290) value(INSTALLED_VIA_DEEP_LINK, 296)
// clang-format on
inline namespace WhiteboardIds {
// Only files that include this header see these names, so a new key here doesn't rebuild the users
// of the common ones.
DEVICE_IDS(WHITEBOARD_ID)
}
