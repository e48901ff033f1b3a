#pragma once

#include "app/Game.h"
#include "meta/MetaGame.h"
#include "meta/MovingCameraBlocker.h"

// What popups do to the island by being there. A template carries what it wants.

// Keeps the player from moving the camera.
class CameraMovementBlocker : public Component {
protected:
    void start() override { MovingCameraBlocker::Disable(), holds_ = true; }
    void destroy() override {
        if (holds_) MovingCameraBlocker::Enable();
    }

private:
    bool holds_ = false;
};

// Hides the island's display.
class MetaGameUIVisibilityController : public Component {
protected:
    void start() override {
        if ((island_ = island())) island()->AddHideUIRequest();
    }
    void destroy() override {
        if (island_) island_->RemoveHideUIRequest();
    }

private:
    static MetaGame* island() { return Game::instance ? Game::instance->metaGameManager.get() : nullptr; }
    Ref<MetaGame> island_;  // the one that was asked
};
