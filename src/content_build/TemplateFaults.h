#pragma once

#include "files/Files.h"
#include "scene/fwd.h"
#include "text/Font.h"

#include <string>
#include <vector>

class AssetStore;
class Languages;

// Lists faults that players would notice, although the template can be loaded: clips that move nothing, a
// popup that the back key can't close, a text that isn't translated.
std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages);

// Translations that don't fit into their place, even with smaller letters.
std::vector<std::string> misfitsIn(SceneObject& root, const Languages& languages, const Asset<Font>& font);

// Texts of the story, of quests and of things that don't fit into their place, in any language. Code puts them
// there, so no template has them.
std::vector<std::string> misfitsInStory(
    AssetStore& store, const Path& content, const Languages& languages, const Asset<Font>& font);

// Counters and close buttons that overlap with something else on a screen of any shape.
std::vector<std::string> collisionsIn(SceneObject& root);
