#pragma once

#include <string_view>

class AssetManager;
class SceneObject;

// Shows a template's picture on an image: a quest's thing, or something that the player was given.
// False when there is no such template, or it has no picture; then the image stays as it is.
bool showPictureOf(AssetManager& assets, std::string_view key, const SceneObject* image);
