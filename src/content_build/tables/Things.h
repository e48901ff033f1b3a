#pragma once

#include "files/Files.h"
#include "quests/Inventory.h"
#include "scenes/SceneDocument.h"

#include <map>

class QuestTable;

// Returns the rows of content/inventory.tsv, each with the scenes that give the thing to the player and take
// it back. Throws DataError if no scene gives one of the things to the player, if a scene may take one back
// before, or if a scene has a thing that isn't in the table. The error names all such things.
std::vector<InventoryData> readThings(
    const Path& content, const QuestTable& quests, const std::map<int, QuestContentData>& scenes);
