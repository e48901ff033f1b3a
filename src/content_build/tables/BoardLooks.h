#pragma once

#include "scene/fwd.h"

#include <functional>
#include <string>
#include <vector>

// Lists what the board needs and the content doesn't have: pictures of pieces, effects at their end, icons,
// other things on the board, and sounds. The board's own tables tell which of these it needs.
std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has);
// Lists effects at the end of pieces that the content shouldn't have: the piece's ElementRule says that its
// end isn't shown, but the game would show the effect.
std::vector<std::string> deniedEnds(const std::function<bool(const std::string& key)>& has);

// Some components of the board have members that must name a template. Lists such members below `root` that
// name none, for example "BoardDrawer.templates.Blanket".
std::vector<std::string> unnamedOnBoards(const SceneObject& root);
