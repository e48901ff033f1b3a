#pragma once

#include "player/WhiteboardIds.h"

#include <string>
#include <string_view>

class AssetManager;
class SceneObject;

// How things that players get are shown: a picture with its amount below.
namespace Goods {

std::string_view getRewardAssetName(WhiteboardPredefinedId good);  // empty for what has no picture
std::string amountText(WhiteboardPredefinedId good, int amount);
SceneObject* show(AssetManager& assets, WhiteboardPredefinedId good, int amount, SceneObject& holder);

}  // namespace Goods
