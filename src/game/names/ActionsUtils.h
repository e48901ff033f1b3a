#pragma once

#include <string>

class Whiteboard;

// The names that appear in what people say.
namespace ActionsUtils {
// Replaces "$username$", "$sealname$" and "$flowername$" by the names that the player has given. A name that
// he hasn't given yet is left out: "$username$. Two passengers." becomes "Two passengers.", and "$username$."
// alone becomes "You."
std::string SetRealNames(const Whiteboard& whiteboard, std::string text);
// A character's name as the player reads it. The seal bears the name that the player has given it. A part
// before "- " is left out: it is only for those who write scenes.
std::string GetInGameCharacterName(const Whiteboard& whiteboard, const std::string& characterCfgName);
// The name of the island's character for a speaker in a scene. All stonemasons share one character.
std::string GetAnimationFromDialogName(const std::string& characterCfgName);
}  // namespace ActionsUtils
