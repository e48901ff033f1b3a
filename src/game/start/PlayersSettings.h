#pragma once

#include "device/Settings.h"

// `readSettings` for the game, which also knows its servers by name: one that nobody asks is a slip
// of the pen, too. Beside a released program lies such a file as well: its servers, their keys and
// its `storeId` hold where the player's own file doesn't name them.
Settings readPlayersSettings(const Path& file, const Path& released = {});
