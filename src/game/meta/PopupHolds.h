#pragma once

#include "meta/MetaGame.h"
#include "popups/MovingCameraBlocker.h"
#include "scene/Scene.h"

// What popups change on the island while they are open. Each popup's template names the components that
// it needs.

// Keeps the player from moving the camera.
class CameraMovementBlocker : public Component {
protected:
    void start() override {
        scene().shared<MovingCameraBlocker>().Disable();
        m_holds = true;
    }
    void destroy() override {
        if (m_holds) scene().shared<MovingCameraBlocker>().Enable();
    }

private:
    bool m_holds = false;
};

// Hides the island's display.
class MetaGameUIVisibilityController : public Component {
protected:
    void start() override {
        if ((m_island = MetaGame::of(scene()))) m_island->display().AddHideUIRequest();
    }
    void destroy() override {
        if (m_island) m_island->display().RemoveHideUIRequest();
    }

private:
    Ref<MetaGame> m_island;  // the island that was asked to hide it
};
