#pragma once

#include "meta/CameraHandler.h"
#include "meta/ItemsSelectionSkins.h"

#include <functional>
#include <span>

class AssetManager;
class MetagameItem;
class SceneObject;
class Tracked;

// The popup in which the player chooses how a thing on the island looks. A quest opens it when the
// thing is built, a long press later on. It has a place for each look, of which one is on.
namespace SkinChoice {

inline constexpr std::string_view popup = "Assets/Bundles/Quest/CanvasChangeItem";
inline constexpr int places = 3;

ItemsSelectionSkins readTable(AssetManager& assets);  // empty when the file is broken, which is logged

SceneObject* placeOf(const SceneObject& popup, int skin);
// Which part of the screen the popup will cover, from the lower edge on. To be asked before its first frame.
[[nodiscard]] float coveredBy(const SceneObject& popup);
// How the camera sees all of the thing above the popup.
[[nodiscard]] CameraHandler::View viewOf(
    const MetagameItem& item, float covered, const CameraHandler& camera);

void listen(const SceneObject& popup, const Tracked& owner, const std::function<void(int skin)>& chosen);
// Hides the places that have no look. `on` is the look that is already chosen; -1: none.
void show(AssetManager& assets, const SceneObject& popup, std::span<const ItemSkin> skins, int on);

}  // namespace SkinChoice
