#pragma once

#include "files/Files.h"
#include "quests/Inventory.h"
#include "scenes/SceneDocument.h"

#include <map>

// The rows of content/inventory.tsv, each with the scenes that hand it to the player and use it up.
// Throws DataError, with every thing that no scene hands out, and every one that a scene knows and
// the table doesn't.
std::vector<InventoryData> readThings(const Path& content, const std::map<int, QuestContentData>& scenes);
