#pragma once

#include <string>

class Whiteboard;

// What people are called in what they say.
namespace ActionsUtils {
// Fills in what the player has named: "$username$", "$sealname$", "$flowername$". Without a name
// nobody is called by it: "$username$. Two passengers." becomes "Two passengers.", and
// "$username$." alone "You."
std::string SetRealNames(const Whiteboard& whiteboard, std::string text);
// As the player reads it: the seal has a name as soon as the player has given it one, and what
// stands before "- " is only for those who write scenes.
std::string GetInGameCharacterName(const Whiteboard& whiteboard, const std::string& characterCfgName);
// Who stands for him on the island.
std::string GetAnimationFromDialogName(const std::string& characterCfgName);
}  // namespace ActionsUtils
