#pragma once

#include "device/Settings.h"

// `readSettings` for the game, which also knows its servers by name: one that nobody asks is a slip of the pen, too. A released program
// has a file beside it, with its servers; it holds where the player's own says nothing.
Settings readPlayersSettings(const Path& file, const Path& released = {});
