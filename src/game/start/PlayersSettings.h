#pragma once

#include "device/Settings.h"

// `readSettings` for the game, which also knows its servers by name: one that nobody asks is a slip of the pen, too. A released program
// has a file beside it, of which its servers hold, their keys, and its `storeId`, where the player's own says nothing of them.
Settings readPlayersSettings(const Path& file, const Path& released = {});
