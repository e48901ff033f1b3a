#include "meta/CanvasSetup.h"

#include "app/Game.h"
#include "content/AssetKeys.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

void SetCanvasProperties(SceneObject& object) {
    Canvas* canvas = object.get<Canvas>();
    const Game* game = Game::instance;
    if (!canvas || !game || game->Mode() == GameMode::None) return;
    const bool island = game->Mode() == GameMode::Metagame;
    const SceneObject* holder = object.scene()->find(island               ? MAIN_CAMERA_NAME
                                                     : game->editorMode() ? LE_CAMERA
                                                                          : LEVEL_CAMERA_NAME);
    if (Camera* camera = holder ? holder->get<Camera>() : nullptr)
        canvas->showThrough(camera, canvas->distance());
}

void SetCanvasRenderCamera(SceneObject& object) {
    if (Canvas* canvas = object.get<Canvas>()) canvas->showOnTop();
}
