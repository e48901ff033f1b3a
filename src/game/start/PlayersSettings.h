#pragma once

#include "device/Settings.h"

// `readSettings` for the game, which also knows its servers by name: one that nobody asks is a slip of the pen, too.
Settings readPlayersSettings(const Path& file);
