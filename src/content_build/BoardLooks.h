#pragma once

#include "scene/fwd.h"

#include <functional>
#include <string>
#include <vector>

// Lists what the board needs by the names in its own tables and the content doesn't have: pictures and ends
// of pieces, icons, other things on the board, sounds.
std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has);
// Lists effects at the end of pieces that the content has, although the element's row says that its end isn't
// shown. The game would show them.
std::vector<std::string> deniedEnds(const std::function<bool(const std::string& key)>& has);

// Lists templates that the board's own objects have to name, and that no object below `root` names, such as
// "BoardDrawer.templates.Blanket".
std::vector<std::string> unnamedOnBoards(const SceneObject& root);
