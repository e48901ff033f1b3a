#pragma once

#include "packs/Pack.h"

// The special offers in the folder of the sources.
[[nodiscard]] Path offerFile(const Path& folder);

// Lists prices, rewards and offers that the game can't use. It would leave them out for all players.
// `content` is a pack with all of the content; `folder` is the folder of the sources, which has the offers.
[[nodiscard]] std::vector<std::string> sheetFaults(Pack& content, const Path& folder);
