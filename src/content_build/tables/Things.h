#pragma once

#include "files/Files.h"
#include "quests/Inventory.h"
#include "scenes/SceneDocument.h"

#include <map>

// Returns the rows of content/inventory.tsv, each with the scenes that give the thing to the player and take
// it back. Throws DataError if no scene gives one of the things to the player, or if a scene has a thing that
// isn't in the table. The error names all such things.
std::vector<InventoryData> readThings(const Path& content, const std::map<int, QuestContentData>& scenes);
