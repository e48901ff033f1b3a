/*
 * Chooses whether a canvas is shown through the current mode's camera or without one, and names
 * the layers in which popups stack.
 */
#include "content/CanvasSetup.h"

#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

void stackPopups(Scene& scene) {
    scene.shared<Visuals>().stacks = {std::string(POPUPS_LAYER), std::string(OVER_POPUPS_LAYER)};
}

void SetCanvasProperties(SceneObject& object) {
    Canvas* canvas = object.get<Canvas>();
    const std::string& name = object.scene()->shared<ModeCamera>().name;
    // Before a mode has named its camera, the canvas stays as it is.
    if (!canvas || name.empty()) return;
    const SceneObject* holder = object.scene()->find(name);
    if (Camera* camera = holder ? holder->get<Camera>() : nullptr)
        canvas->showThrough(camera, canvas->distance());
}

void SetCanvasRenderCamera(SceneObject& object) {
    if (Canvas* canvas = object.get<Canvas>()) canvas->showOnTop();
}
