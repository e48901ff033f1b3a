#pragma once

#include "friends/Friend.h"

class Heart;
class SceneObject;

// A friend in a list, wherever friends are listed: who is known elsewhere has a face, and another name.
void fillFriend(Heart& game, const SceneObject& row, const Friend& one, std::size_t place);
