#pragma once

#include "device/Settings.h"

// Reads the player's settings file as `readSettings` does, but refuses servers and keys that the game
// doesn't know: they are slips of the pen. `released` is the file that comes with a released program.
// Its servers, keys and `storeId` hold where the player's file names none.
Settings readPlayersSettings(const Path& file, const Path& released = {});
