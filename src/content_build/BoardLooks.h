#pragma once

#include "scene/fwd.h"

#include <functional>
#include <string>
#include <vector>

// What the board asks for by names from its own tables, and the content doesn't have: pictures of
// pieces, their ends, icons, whatever else lies or flies there, sounds.
std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has);
// Ends of pieces that the game would show, since the content has them, though the element's row
// says that nobody sees one.
std::vector<std::string> deniedEnds(const std::function<bool(const std::string& key)>& has);

// Templates that the board's own objects should name, and those below `root` don't:
// "BoardDrawer.templates.Blanket".
std::vector<std::string> unnamedOnBoards(const SceneObject& root);
