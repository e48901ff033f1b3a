#pragma once

#include "scene/fwd.h"
#include "text/Font.h"

#include <string>
#include <vector>

class Languages;

// What a player would stumble over in a template that loads well: clips that move nothing, a popup
// that the back key can't leave, a text that only English players can read.
std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages);

// Translations that are too long for their place, though their letters may shrink.
std::vector<std::string> misfitsIn(SceneObject& root, const Languages& languages, const Asset<Font>& font);

// Counters and close buttons with something else before or behind them, on any shape of screen.
std::vector<std::string> collisionsIn(SceneObject& root);
