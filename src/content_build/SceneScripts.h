#pragma once

#include "Silhouettes.h"
#include "quests/Quest.h"
#include "scenes/SceneDocument.h"

#include <map>

class Languages;
class QuestTable;

// The scenes that people write in content/scenes, by their quests. The README there tells how.
// Throws DataError, which names file and line of every mistake.
std::map<int, QuestContentData> readScenes(const Path& content, const QuestTable& quests,
    const Languages& languages, const std::map<std::string, Silhouette>& silhouettes = {});

// What each scene leaves on the island beside what its quest mends, also what goes again later.
std::vector<LeftByScene> leftBy(const std::map<int, QuestContentData>& scenes, const QuestTable& quests);
