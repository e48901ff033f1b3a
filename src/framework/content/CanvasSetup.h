#pragma once

#include <string>
#include <string_view>

class SceneObject;

inline constexpr std::string_view MAIN_CAMERA_NAME = "MainCamera";
inline constexpr std::string_view LEVEL_CAMERA_NAME = "LevelCamera";
inline constexpr std::string_view LE_CAMERA = "LECamera";  // of the level editor

// The object with the camera of the current mode: the island's or the level's. The game says which; until then nobody
// shows anything. `scene.shared<ModeCamera>()`
struct ModeCamera {
    std::string name;
};

// Has the object's canvas, if it has one, shown by that camera.
void SetCanvasProperties(SceneObject& object);
// Or on top of everything, by no camera.
void SetCanvasRenderCamera(SceneObject& object);
