#pragma once

#include "packs/Pack.h"

// Prices, rewards and offers that the game couldn't use: it would leave out what they say, and everybody gets them. `content` has all
// packs in one; `folder` is that of the sources, where the offers are.
[[nodiscard]] std::vector<std::string> sheetFaults(Pack& content, const Path& folder);
