#pragma once

#include <string>
#include <string_view>

class Scene;
class SceneObject;

inline constexpr std::string_view MAIN_CAMERA_NAME = "MainCamera";
inline constexpr std::string_view LEVEL_CAMERA_NAME = "LevelCamera";
inline constexpr std::string_view LE_CAMERA = "LECamera";  // of the level editor

// Where popups lie: the one that opened last in front. What must cover any of them, whichever opens next, lies in the
// second one: loading, a lost connection, what flies to the player.
inline constexpr std::string_view POPUPS_LAYER = "UIPopups", OVER_POPUPS_LAYER = "OverPopups";
void stackPopups(Scene& scene);  // before the first is shown

// The object with the camera of the current mode: the island's or the level's. The game says which; until then nobody
// shows anything. `scene.shared<ModeCamera>()`
struct ModeCamera {
    std::string name;
};

// Has the object's canvas, if it has one, shown by that camera.
void SetCanvasProperties(SceneObject& object);
// Or on top of everything, by no camera.
void SetCanvasRenderCamera(SceneObject& object);
