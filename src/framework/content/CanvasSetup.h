#pragma once

#include <string>
#include <string_view>

class Scene;
class SceneObject;

inline constexpr std::string_view MAIN_CAMERA_NAME = "MainCamera";
inline constexpr std::string_view LEVEL_CAMERA_NAME = "LevelCamera";
inline constexpr std::string_view LE_CAMERA = "LECamera";  // of the level editor

// The two layers of popups. In each layer, the popup that opened last is in front. The second layer covers
// the first one. It is for loading, a lost connection, and rewards that fly to the player.
inline constexpr std::string_view POPUPS_LAYER = "UIPopups", OVER_POPUPS_LAYER = "OverPopups";
void stackPopups(Scene& scene);  // to be called before the first popup is shown

// The name of the object with the camera of the current mode: the island's or the level's. The game
// sets it; until then no camera shows popups. `scene.shared<ModeCamera>()`
struct ModeCamera {
    std::string name;
};

// Shows the object's canvas, if it has one, through the camera of the current mode.
void SetCanvasProperties(SceneObject& object);
// Shows the object's canvas on top of everything, without a camera.
void SetCanvasRenderCamera(SceneObject& object);
