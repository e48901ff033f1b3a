#pragma once

#include "player/WhiteboardIds.h"
#include "time/Clock.h"

#include <string>
#include <string_view>

class AssetManager;
class SceneObject;

// How things that players get are shown: a picture with its amount below.
namespace Goods {

std::string_view getRewardAssetName(WhiteboardPredefinedId good);  // empty for what has no picture
std::string amountText(WhiteboardPredefinedId good, int amount);
SceneObject* show(AssetManager& assets, WhiteboardPredefinedId good, int amount, SceneObject& holder);

// The player takes what a popup shows: coins fly to the counter there, all else goes up. How long that takes.
Seconds collect(AssetManager& assets, SceneObject& popup);

}  // namespace Goods
