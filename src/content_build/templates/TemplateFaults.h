#pragma once

#include "files/Files.h"
#include "scene/fwd.h"
#include "text/Font.h"

#include <string>
#include <vector>

class AssetStore;
class Languages;

// Lists faults that players would notice, although the template can be loaded: clips that move nothing, a
// popup that the back key can't close, or that comes with a cut, a text that isn't translated.
std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages);

struct Misfit {
    std::string translation;  // behind its file and line
    std::string where;
};
// Translations that don't fit into their place, even with smaller letters.
std::vector<Misfit> misfitsIn(SceneObject& root, const Languages& languages, const Asset<Font>& font);
// The same for texts of the story, of quests and of things. Code puts them into their places, so no template
// has them. Here English is checked, too.
std::vector<Misfit> misfitsInStory(
    AssetStore& store, const Path& content, const Languages& languages, const Asset<Font>& font);

// Counters and close buttons that overlap with something else on a screen of any shape.
std::vector<std::string> collisionsIn(SceneObject& root);
