#pragma once

#include "device/Settings.h"

// Reads a settings file as `readSettings` does, and also refuses servers and keys that the game
// doesn't know, which are slips of the pen. A released program has such a file beside it: its
// servers, their keys and its `storeId` hold where the player's own file doesn't name them.
Settings readPlayersSettings(const Path& file, const Path& released = {});
