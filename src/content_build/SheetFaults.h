#pragma once

#include "packs/Pack.h"

// Lists the prices, rewards and offers that the game couldn't use: it would leave them out, for all
// players. `content` has all packs in one; `folder` is that of the sources, where the offers are.
[[nodiscard]] std::vector<std::string> sheetFaults(Pack& content, const Path& folder);
