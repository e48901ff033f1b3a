#pragma once

#include "scene/ComponentType.h"

class Canvas;

// Keeps a rectangle on a canvas over a point of the world, as the main camera sees it.
class WorldToCameraPositon : public Component {
public:
    glm::vec3 WorldPosTarget{0, 0, 0};
    // Half the size of what hangs there. It stays whole at the canvas' edges, and leaves them only
    // when its place is a whole size beyond; with `alwaysSeen` it never does.
    glm::vec2 room{0, 0};
    bool alwaysSeen = false;
    glm::vec2 corners{0, 0};  // of the canvas, which stay free
    // How far it may move to the right, or to the left if negative. It does so as far as the upper
    // edge pushes it down, so that it doesn't cover what it hung above.
    float aside = 0;

    // Turns a point of the screen into one from the middle of the canvas.
    [[nodiscard]] static glm::vec2 ScreenPosToLocalPointInCanvas(
        const Canvas& canvas, const glm::vec2& screen);

    RECORD(WorldToCameraPositon, WorldPosTarget)

protected:
    void enable() override;
    void disable() override;

private:
    void follow();
};
