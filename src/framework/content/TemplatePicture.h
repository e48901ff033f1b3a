#pragma once

#include <string_view>

class AssetManager;
class SceneObject;

// Shows on an image what a template has a picture of: a quest's thing, something that the player was given. False when there is
// no such template, or nothing to see on it; then the image stays as it is.
bool showPictureOf(AssetManager& assets, std::string_view key, const SceneObject* image);
