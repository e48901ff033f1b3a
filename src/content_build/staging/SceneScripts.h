#pragma once

#include "pictures/Silhouettes.h"
#include "quests/Quest.h"
#include "scenes/SceneDocument.h"

#include <map>

class Languages;
class QuestTable;

// Reads the scenes that people write in content/scenes, and returns them by their quests. The README there
// explains the scripts. Throws DataError, which names file and line of every mistake.
std::map<int, QuestContentData> readScenes(const Path& content, const QuestTable& quests,
    const Languages& languages, const std::map<std::string, Silhouette>& silhouettes = {});

// The things that each scene changes on the island, besides the thing that its quest mends. Things that
// disappear again later are listed, too.
std::vector<LeftByScene> leftBy(const std::map<int, QuestContentData>& scenes, const QuestTable& quests);
