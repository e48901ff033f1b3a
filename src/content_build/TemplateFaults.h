#pragma once

#include "scene/fwd.h"

#include <string>
#include <vector>

class Languages;

// What a player would stumble over in a template that loads well: clips that move nothing, a popup that the back key can't
// leave, a text that only English players can read.
std::vector<std::string> faultsOf(const SceneObject& root, const Languages& languages);
