#pragma once

class SceneObject;

// Has the object's canvas, if it has one, shown by the camera of the current mode: the island's or the level's.
void SetCanvasProperties(SceneObject& object);
// Or on top of everything, by no camera.
void SetCanvasRenderCamera(SceneObject& object);
