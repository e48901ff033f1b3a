#pragma once

#include <string>

class SceneObject;

// The object with the camera of the current mode: the island's or the level's. The game says which; until then nobody
// shows anything. `scene.shared<ModeCamera>()`
struct ModeCamera {
    std::string name;
};

// Has the object's canvas, if it has one, shown by that camera.
void SetCanvasProperties(SceneObject& object);
// Or on top of everything, by no camera.
void SetCanvasRenderCamera(SceneObject& object);
